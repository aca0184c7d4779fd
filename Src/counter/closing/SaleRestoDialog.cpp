#include "Src/counter/closing/SaleRestoDialog.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FormPart.h"
#include "Platform/values/Format.h"
#include "Src/counter/closing/WaitingScans.h"

#include <QGridLayout>
#include <QKeyEvent>

TSaleRestoDialog::TSaleRestoDialog(Currency Total, QWidget* Owner, bool IsSaleOpen)
    : TPlacardForm("Ресто", Qt::darkBlue, Qt::white, Owner),
      FTotal(Total),
      FNextStep(IsSaleOpen ? "F3 приключва продажбата." : "")
{
    auto* Grid = new QGridLayout(this);
    const int Letter = fontMetrics().height();
    Grid->setContentsMargins(2 * Letter, 2 * Letter, 2 * Letter, Letter);
    Grid->setSpacing(Letter);
    const std::pair<const char*, QWidget*> Rows[] = {
        {"ОБЩА СУМА :", lblTotal}, {"В БРОЙ :", edGiven}, {"РЕСТО :", lblResto}};
    int Row = 0;
    for (const auto& [Caption, Value] : Rows) {
        auto* Label = new QLabel(Caption);
        Enlarge(*Label, 2);
        Enlarge(*Value, 4);
        Value->setProperty("alignment", QVariant::fromValue(Qt::AlignRight | Qt::AlignVCenter));
        Grid->addWidget(Label, Row, 0, Qt::AlignRight);
        Grid->addWidget(Value, Row++, 1);
    }
    Grid->addWidget(lblAdvice, Row++, 0, 1, 2, Qt::AlignRight);
    Grid->addWidget(SideButton(acClose), Row, 1, Qt::AlignRight);
    edGiven->setFixedWidth(edGiven->fontMetrics().horizontalAdvance('0') * 11);
    SetTextColour(*lblResto, Qt::yellow);
    lblAdvice->setText(FNextStep);

    lblTotal->setText(MoneyText(Total));
    edGiven->setMaxLength(20);
    edGiven->setText(FormatFloat("0.00", 0.0));
    edGiven->selectAll();
    edGiven->setFocus();
    connect(edGiven, &QLineEdit::textEdited, this, &TSaleRestoDialog::ShowChange);
}

void TSaleRestoDialog::ShowChange()
{
    bool IsNumber = true;
    const QString Typed = edGiven->text().trimmed();
    const Currency Given = Typed.isEmpty() ? 0 : Currency::FromString(Typed, &IsNumber);
    const bool IsAmount = IsNumber && Given >= 0 && Given < ImplausibleAmount;
    lblResto->setText(IsAmount ? MoneyText(Given - FTotal) : QString());
    lblAdvice->setText(IsAmount ? FNextStep : "Това не е сума. Въведете колко дава клиентът.");
}

// Enter gets the field ready for another amount. It doesn't close the window.
bool TSaleRestoDialog::KeyPreview(QKeyEvent& Key)
{
    if (const std::optional<QString> Code = FStray.See(Key, edGiven)) {
        TWaitingScans::Keep(*Code);
        CloseWith(mrCancel);
        return true;
    }
    if (Key.key() == Qt::Key_F10 && Key.modifiers() == Qt::NoModifier)
        CloseWith(mrCancel);
    else if (Key.key() == Qt::Key_F3 && Key.modifiers() == Qt::NoModifier)
        CloseWith(mrOk);
    else if (IsEnter(Key))
        edGiven->selectAll();
    else
        return false;
    return true;
}
