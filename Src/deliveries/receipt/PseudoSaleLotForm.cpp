#include "Src/deliveries/receipt/PseudoSaleLotForm.h"

#include "Platform/forms/FormPart.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/document/AutogenDelivery.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/settings/AppGeneralOptions.h"

TGeneratePseudoSaleDeliveryItemForm::TGeneratePseudoSaleDeliveryItemForm(const QString& DiseaseCode,
                                                                         QDate PrescriptionDate,
                                                                         QWidget* Owner)
    : TTVNForm("Генериране на доставка МКБ: " + DiseaseCode, Owner),
      FDiseaseCode(DiseaseCode),
      FPrescriptionDate(PrescriptionDate)
{
    Lay({
        {"НЗОК Код :", edNZOKCode, acSelectArticle},
        {"", lblArticleName},
        {"Кол. :", edQuantity, lblMeasureName},
        {"Прод. цена :", edSalePrice, lblSalePriceMethodDescription},
        {acOk, acCancel},
    });
    if (ReadScannedCodes)
        ReadScannedCodes(*edNZOKCode);
    edNZOKCode->OnValueChanged = [this](const QVariant&, const QVariant& Text) {
        TakeCode(Text.toString().trimmed());
    };
    for (TDVEdit* Box : {edQuantity, edSalePrice}) {
        Box->Range.Max = LargestTypedAmount;
        Box->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
        Box->OnValueChanged = [this, Box](const QVariant&, const QVariant& Value) {
            if (Value.toDouble() < 0)
                Box->SetValue(0);
            if (Box == edSalePrice)
                lblSalePriceMethodDescription->clear();
        };
    }
    // OK is open to what is still being typed: that may complete the lot.
    acOk->OnUpdate = [this] {
        acOk->setEnabled(IsComplete() || edQuantity->isModified() || edSalePrice->isModified());
    };
    RefreshArticle();
}

void TGeneratePseudoSaleDeliveryItemForm::TakeCode(const QString& Text)
{
    const QString Code = TransliterateCyrillicCode(Text);
    if (FArticle && Code.compare(FArticle->NZOK_CODE(), Qt::CaseInsensitive) == 0)
        return;
    FArticle.reset();
    RefreshArticle();
    if (Text.isEmpty())
        return;
    auto Article = std::make_unique<TArticle>();
    if (!Article->FindForNZOKSaleOnDate(Code, FDiseaseCode, FPrescriptionDate) &&
        !(GeneralOptions->PrescrNZOKSearchForGenerica() &&
          Article->SelectNZOKStockForDiseaseOnDate(FDiseaseCode, Code, FPrescriptionDate)))
        throw EAbort();
    FArticle = std::move(Article);
    RefreshArticle();
}

void TGeneratePseudoSaleDeliveryItemForm::acSelectArticleExecute()
{
    auto Article = std::make_unique<TArticle>();
    if (!Article->SelectInStockForDiseaseOnDate(FDiseaseCode, FPrescriptionDate))
        return edNZOKCode->setFocus();
    FArticle = std::move(Article);
    RefreshArticle();
    edQuantity->setFocus(Qt::TabFocusReason);
}

void TGeneratePseudoSaleDeliveryItemForm::RefreshArticle()
{
    const double LastPrice = FArticle ? GetArticleLastDeliverySalePrice(FArticle->ID(), dkNZOK) : 0;
    const bool WasSold = LastPrice > 0.001;
    edNZOKCode->SetValue(FArticle ? FArticle->NZOK_CODE() : QString());
    lblArticleName->setText(FArticle ? FArticle->CYR_NAME() : "ИЗБЕРЕТЕ СТОКА ...");
    edQuantity->SetValue(FArticle ? FArticle->AtomicMeasureFactor() : 0);
    lblMeasureName->setText(FArticle ? FArticle->AtomicMeasureName() : QString());
    edSalePrice->SetValue(WasSold || !FArticle ? LastPrice : FArticle->MAX_PRICE().ToDouble());
    lblSalePriceMethodDescription->setText(!FArticle ? "" : WasSold ? "(посл. цена)" : "(макс. цена)");
}

bool TGeneratePseudoSaleDeliveryItemForm::IsComplete() const
{
    return FArticle && edQuantity->Value().toInt() > 0 && edSalePrice->Value().toDouble() > 0.001;
}

void TGeneratePseudoSaleDeliveryItemForm::acOkExecute()
{
    if (IsComplete())
        CloseWith(mrOk);
}

std::optional<TGeneratedLot> TGeneratePseudoSaleDeliveryItemForm::Execute()
{
    if (ShowModal() != mrOk)
        return {};
    const Currency Price(edSalePrice->Value().toDouble());
    const int Quantity = edQuantity->Value().toInt();
    return TGeneratedLot{FArticle->ID(),
                         TAutogenDelivery(dkNZOK).GenerateItem(FArticle->ID(), Quantity, 0, 0, Price), Price,
                         Quantity};
}
