#include "Src/add-ons/CardBarcodeForm.h"

#include "Platform/forms/FormPart.h"
#include "Src/core/Messages.h"
#include "Src/partners/cards/ProgrammeDetails.h"

#include <QVBoxLayout>

TCardBarcodeForm::TCardBarcodeForm(TCardProgramme Programme, QWidget* Owner)
    : TPlacardForm("Клиентска карта", DetailsOf(Programme).Colour, Qt::black, Owner)
{
    lblCardBarcode->setText("Баркод на клиентска карта от \"" + DetailsOf(Programme).Name + "\":");
    edCardBarcode->setMaxLength(20);
    if (ReadScannedCodes)
        ReadScannedCodes(*edCardBarcode);
    for (QWidget* Large : QWidgetList{lblCardBarcode, edCardBarcode})
        Enlarge(*Large, 1.5);
    auto* Buttons = new QHBoxLayout;
    Buttons->addStretch();
    for (TAction* Action : {acOk, acCancel})
        Buttons->addWidget(ActionButton(Action));
    auto* Rows = new QVBoxLayout(this);
    const int Letter = fontMetrics().height();
    Rows->setContentsMargins(Letter, Letter, Letter, Letter);
    Rows->setSpacing(Letter);
    Rows->addWidget(lblCardBarcode);
    Rows->addWidget(edCardBarcode);
    Rows->addLayout(Buttons);
    edCardBarcode->setFocus();
}
