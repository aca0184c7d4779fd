#pragma once

#include "Platform/forms/Form.h"

// A visitor without a mouse. In each window that he is shown Enter must lead him through all fields, past the
// buttons between them; what he types after a refusal must take the place of what was refused; Esc must not
// drop a whole card without a word; and each key must do what its button promises, and nothing else.
class TKeysTour : public QObject {
public:
    void PressAll(TForm& Window); // nothing happens
    void Follow(TForm& Window);

    // What comes in front meanwhile is read and left. False when no window is being followed.
    bool Leave(TForm& Window);

private:
    void GoByEnter(TForm& Window);
    void TypeAnew(TForm& Window);
    void GiveUp(TForm& Window);
    void Expect(bool IsRight, const char* Fault, const QWidget* Place, const QString& Details = {});
    bool eventFilter(QObject* Target, QEvent* Event) override;

    bool FIsFollowing = false;
    int FLeft = 0; // windows that came in front
    QString FWindow;
    const TAction* FPressed = nullptr;
};
