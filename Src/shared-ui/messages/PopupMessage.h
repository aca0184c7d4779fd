#pragma once

#include "Library/messages/MessageText.h"

#include <QPointer>

#include <functional>

// A note that slides in over the window without taking the focus. It goes when the user or its caller closes
// it, or with the control that it is about. A click on the text leads to that control.
class TPopupFrm : public QFrame {
    Q_OBJECT

public:
    static constexpr int HalfOpaque = 128;

    TPopupFrm(const QString& Text, TMsgDlgType Icon, const QRect& Place, QWidget* Control);

    std::function<void()> OnClose; // after the user has closed it

    void SetAlphaBlendValue(int Value); // 0 to 255

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;
    void mousePressEvent(QMouseEvent* Event) override;

private:
    void SlideIn(const QRect& Place);
    void StackUp(QRect& Place) const;
    void CloseSelf();

    TMessageText* FMessage;
    QRect FPlace; // where it comes to rest
    QPointer<QWidget> FControl;
};

// Shows a note at a place of the screen, kept within it; a place without height gets what the text needs. The
// pointer clears itself when the note is gone; closing it in code doesn't call OnClose.
//
//     FHint = ShowPopupMessage(Text, mtInformation, Place, edArticle);
QPointer<TPopupFrm> ShowPopupMessage(const QString& Text, TMsgDlgType Icon, const QRect& Place,
                                     QWidget* Control = nullptr, const std::function<void()>& OnClose = {});

// The background of notes that come from now on.
extern QColor PopupColor;
