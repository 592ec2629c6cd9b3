/*
 * Turns Ctrl-C into a byte in a pipe that CatchInterrupts makes, so that one poll can wait for it
 * and for input alike.
 */
#include "frame/Interrupt.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>

namespace {

// One byte for each Ctrl-C.
int pressed[2] = {-1, -1};

void Remember(int) {
    const int before = errno;
    [[maybe_unused]] const ssize_t written = write(pressed[1], "!", 1);
    errno = before;
}

}  // namespace

void CatchInterrupts() {
    if (pipe2(pressed, O_NONBLOCK | O_CLOEXEC) != 0) return;
    struct sigaction action {};
    action.sa_handler = Remember;
    action.sa_flags = SA_RESTART;
    sigaction(SIGINT, &action, nullptr);
}

bool TakeInterrupt() {
    bool taken = false;
    // Empties the pipe, so that several presses count as one; the pipe does not block, so read
    // fails once nothing is left.
    for (char byte; read(pressed[0], &byte, 1) == 1;) taken = true;
    return taken;
}

void WaitForInput() {
    pollfd both[] = {{STDIN_FILENO, POLLIN, 0}, {pressed[0], POLLIN, 0}};
    while (poll(both, 2, -1) < 0 && errno == EINTR) {
    }
}

bool HasInput() {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    return poll(&input, 1, 0) > 0;
}
