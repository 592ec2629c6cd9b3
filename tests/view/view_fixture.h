#pragma once

// A dialog on a desktop that nobody sees, used by mouse and keyboard.

#include <QApplication>
#include <QTest>
#include <QWheelEvent>
#include <QWidget>

#include "frame/view/View.h"
#include "tests/platform/window_fixture.h"

class ViewTest : public WindowTest {
protected:
    void SetUp() override {
        WindowTest::SetUp();
        StartView();
        Turn();
    }
    void TearDown() override {
        WindowTest::TearDown();
        StopView();
    }

    // Until all that has been done is handled and shown.
    static void Turn() {
        for (int round = 0; round < 3; ++round) {
            Pump();
            MsgWaitForMultipleObjects(0, nullptr, FALSE, 1, QS_ALLINPUT);
        }
    }

    static QWidget* Widget() {
        const auto widgets = QApplication::topLevelWidgets();
        return widgets.empty() ? nullptr : widgets.front();
    }
    static void Click(QPoint point) {
        QTest::mouseClick(Widget(), Qt::LeftButton, {}, point);
        Turn();
    }
    static void Wheel(QPoint point, int notches) {
        QWheelEvent event(point, Widget()->mapToGlobal(point), {}, {0, 120 * notches}, {}, {},
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(Widget(), &event);
        Turn();
    }
};
