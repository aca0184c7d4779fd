#include "Src/settings/SecretEdit.h"

#include <QAction>
#include <QStyle>

TSecretEdit::TSecretEdit()
    : FClear(addAction(style()->standardIcon(QStyle::SP_LineEditClearButton), TrailingPosition))
{
    setEchoMode(Password);
    setMaximumWidth(fontMetrics().averageCharWidth() * 64);
    FClear->setToolTip("Изтрий записаната парола");
    connect(FClear, &QAction::triggered, this, [this] { SetValue(QVariant::fromValue(TSecret())); });
}

QVariant TSecretEdit::Value() const
{
    return QVariant::fromValue(text().isEmpty() ? FSecret : TSecret(text()));
}

void TSecretEdit::SetValue(const QVariant& Value)
{
    FSecret = Value.value<TSecret>();
    clear();
    setPlaceholderText(FSecret.IsEmpty() ? "няма" : "не се показва");
    FClear->setVisible(!FSecret.IsEmpty());
}
