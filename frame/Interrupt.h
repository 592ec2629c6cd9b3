#pragma once

// Ctrl-C. By itself it ends nothing: whoever runs or waits asks for it.

void CatchInterrupts();
// Whether it was pressed since the last question.
bool TakeInterrupt();
// Waits until there is input, or Ctrl-C was pressed. Any thread.
void WaitForInput();
bool HasInput();
