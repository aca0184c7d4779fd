#include "Src/counter/closing/SaleTotalDialogForm.h"

#include "Platform/forms/FormPart.h"
#include "Platform/values/Format.h"
#include "Src/core/SalesTotalInfo.h"

#include <QGridLayout>

TSaleTotalDialogForm::TSaleTotalDialogForm(QWidget* Owner)
    : TPlacardForm("Текуща сума", QColor(0, 84, 72), Qt::white, Owner)
{
    auto* Grid = new QGridLayout(this);
    const int Letter = fontMetrics().height();
    Grid->setContentsMargins(2 * Letter, Letter, 2 * Letter, Letter);
    Grid->setSpacing(Letter);
    Grid->setColumnMinimumWidth(1, 14 * Letter);
    Enlarge(*lblCustomerName, 1.5);
    Grid->addWidget(lblCustomerName, 0, 0, 1, 2);
    const std::pair<const char*, QLabel*> Rows[] = {{"Свободна продажба :", lblDirectSaleTotal},
                                                    {"Рецепти НЗОК :", lblSaleNZOKTotal},
                                                    {"ОБЩО :", lblTotal}};
    int Row = 1;
    for (const auto& [Caption, Value] : Rows) {
        auto* Label = new QLabel(Caption);
        Enlarge(*Label, 1.5);
        Enlarge(*Value, Value == lblTotal ? 4 : 2);
        Grid->addWidget(Label, Row, 0, Qt::AlignRight);
        Grid->addWidget(Value, Row++, 1, Qt::AlignRight);
    }
    acClear->setToolTip("Нулирай");
    Grid->addWidget(SideButton(acClear), Row, 0, Qt::AlignLeft);
    Grid->addWidget(SideButton(acClose), Row, 1, Qt::AlignRight);
    ShowTotals();
}

void TSaleTotalDialogForm::ShowTotals()
{
    const TSalesTotalInfo& Totals = *SalesTotalInfo;
    lblCustomerName->setText(Totals.CustomerID() == -1 ? QString() : Totals.CustomerName());
    lblDirectSaleTotal->setText(FormatFloat("0.00", Totals.Direct() + Totals.DrugSale()));
    lblSaleNZOKTotal->setText(FormatFloat("0.00", Totals.Prescription()));
    lblTotal->setText(FormatFloat("0.00", Totals.Sum()));
}

void TSaleTotalDialogForm::acClearExecute()
{
    SalesTotalInfo->Clear();
    ShowTotals();
}

void TSaleTotalDialogForm::mousePressEvent(QMouseEvent* Event)
{
    FPlaceAtPress = pos();
    TPlacardForm::mousePressEvent(Event);
}

void TSaleTotalDialogForm::mouseReleaseEvent(QMouseEvent*)
{
    if (pos() == FPlaceAtPress) // a click, not the end of dragging
        CloseWith(mrOk);
}
