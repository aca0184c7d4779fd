#pragma once

#include <QLabel>
#include <QScrollArea>

// The text of a message, as large as it needs: wrapped at half the width of the screen, scrolled where it is
// higher than a window can be. Words without an end, such as paths, are broken.
class TMessageText : public QScrollArea {
    Q_OBJECT

public:
    explicit TMessageText(const QString& Text = {});

    const QString& Text() const { return FText; }
    void SetText(const QString& Text);
    void SetColor(const QColor& Color);
    QLabel* Label() const { return FLabel; }

    void SetMaxWidth(int Width); // in place of half the screen
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void changeEvent(QEvent* Event) override;

private:
    QLabel* FLabel;
    QString FText;
    int FMaxWidth = 0;
};

// The picture of a warning, an error ... in the size of the style; empty for what has none.
enum TMsgDlgType { mtWarning, mtError, mtInformation, mtConfirmation, mtCustom };
QLabel* MessageIcon(TMsgDlgType Type);
