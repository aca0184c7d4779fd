#pragma once

#include "Platform/forms/Form.h"

// A visitor without a mouse, who checks each window that he is shown. Enter must lead through all fields,
// past the buttons between them. What is typed after a refusal must replace the refused text. Esc must not
// give up a whole card without a question. And each key must do what its button says, and nothing else.
class TKeysTour : public QObject {
public:
    void PressAll(TForm& Window); // presses all keys without carrying out their actions
    void Follow(TForm& Window);

    // Reads and closes a window that comes in front. False when no window is being checked.
    bool Leave(TForm& Window);

private:
    void GoByEnter(TForm& Window);
    void TypeAnew(TForm& Window);
    void GiveUp(TForm& Window);
    void Expect(bool IsRight, const char* Fault, const QWidget* Place, const QString& Details = {});
    bool eventFilter(QObject* Target, QEvent* Event) override;

    bool FIsFollowing = false;
    int FLeft = 0; // windows that were closed by Leave
    QString FWindow;
    const TAction* FPressed = nullptr;
};
