#include "Src/deliveries/price-changes/ChangeSalePricesEditDlg.h"

#include "Platform/values/Format.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/parcels/Batches.h"

namespace {

QDate EnteredDay(const TDVExpiryDateEdit& Box, QDate Known)
{
    const QDate Day = Box.Value().toDate();
    return IsSameMonth(Day, Known) ? Known : Day;
}

void ShowDay(TDVExpiryDateEdit& Box, QDate Day)
{
    Box.SetValue(Day.isValid() ? QVariant(Day) : QVariant());
}

} // namespace

TChangeSalePricesEditDlgForm::TChangeSalePricesEditDlgForm(int DeliveryItemID, TSalePriceCorrection& Protocol,
                                                           QWidget* Owner)
    : TTVNForm("Редакция на цени", Owner),
      FLot(DeliveryItemID),
      FProtocol(Protocol),
      FCertificateDate(FLot.Lot.CERTIFICATE_DATE)
{
    Lay({
        {Group("Данни за стоката", {{"Наименование:", lblArticleName},
                                    {"Базова цена:", lblBasePrice},
                                    {"ДДС:", lblVAT},
                                    {"Пределна цена:", lblMaxSalePrice}})},
        {Group("Цени", {{"Покупна цена:", edBuyPrice},
                        {"Търг. надценка:", edOverrate, "%", lblRealOverrate},
                        {"Продажна цена:", edSalePrice}})},
        {Group("Партида", {{"Партида No:", cbParcelNo}, {"Срок на годност:", edeExpiryDate}})},
        {Group("Сертификат", {{"Сертификат No:", edCertificateNo}, {"Дата:", edeCertificateDate}})},
        {acDrugReference, acOk, acCancel},
    });
    FormStore.StoredProps = sfpLeft | sfpTop;
    for (TDVEdit* Box : {edBuyPrice, edOverrate, edSalePrice}) {
        Box->setMaxLength(15);
        Box->setFixedWidth(fontMetrics().horizontalAdvance('0') * 14);
    }
    lblRealOverrate->setToolTip("Отрицателна надценка е възможна, когато продажната е по-ниска от \r\n"
                                "покупната или вече има направена корекция на покупната цена.");
    edBuyPrice->setReadOnly(true);
    edBuyPrice->setFocusPolicy(Qt::NoFocus);
    edCertificateNo->setMaxLength(qMax(20, int(FLot.Lot.CERTIFICATE_NO.size())));
    edCertificateNo->SetValue(FLot.Lot.CERTIFICATE_NO);
    ShowDay(*edeCertificateDate, FCertificateDate);
    LoadParcels();
    ShowArticleData();
    ShowPrices();
    TakeOnChange(edOverrate, "Надценката не може да е отрицателна!", &TLotPrices::TakeOverrate);
    TakeOnChange(edSalePrice, "Цената не може да е отрицателна!", &TLotPrices::TakeSalePrice);
    edOverrate->setFocus();
    edOverrate->selectAll();
}

// Keeps a scanned code out of the prices: it is that of the next pack.
bool TChangeSalePricesEditDlgForm::KeyPreview(QKeyEvent& Key)
{
    QWidget* Box = focusWidget();
    return FStray.Take(Key, Box, [=, this](const QString& Code) {
        if ((Box != edBuyPrice && Box != edOverrate && Box != edSalePrice) || !NamesGoods(Code))
            return false;
        FStray.GiveBack();
        throw EError(Format("Кодът \"%s\" не е въведен. Потвърдете първо цената.", {Code}));
    });
}

void TChangeSalePricesEditDlgForm::LoadParcels()
{
    cbParcelNo->setEditable(true);
    cbParcelNo->setCompleter(nullptr);
    cbParcelNo->setInsertPolicy(QComboBox::NoInsert);
    cbParcelNo->lineEdit()->setMaxLength(qMax(20, int(FLot.Lot.PARCEL_NO.size())));
    FillWithBatches(*cbParcelNo, FLot.Lot.ARTICLE_ID);
    cbParcelNo->setCurrentIndex(cbParcelNo->findText(FLot.Lot.PARCEL_NO));
    cbParcelNo->setEditText(FLot.Lot.PARCEL_NO);
    ShowExpiry(FLot.Lot.EXPIRY_DATE);
    connect(cbParcelNo, &QComboBox::editTextChanged, this, [this](const QString& No) {
        if (const QDate Known = ExpiryInList(*cbParcelNo, No); Known.isValid())
            ShowExpiry(Known);
    });
}

void TChangeSalePricesEditDlgForm::ShowExpiry(QDate Day)
{
    FExpiry = Day;
    ShowDay(*edeExpiryDate, Day);
}

void TChangeSalePricesEditDlgForm::ShowArticleData()
{
    lblArticleName->setText(FLot.Article.CYR_NAME());
    lblBasePrice->setText(FormatFloat("0.00", FLot.Article.BASE_PRICE()));
    lblVAT->setText(FormatFloat("0.##", FLot.Article.VAT()) + " %");
    lblMaxSalePrice->setText(FormatFloat("0.00", FLot.Prices.MaxSalePriceOrDefault()));
}

void TChangeSalePricesEditDlgForm::ShowPrices()
{
    edBuyPrice->SetValue(Round2(FLot.Prices.BuyPrice));
    edOverrate->SetValue(Round2(FLot.Prices.Overrate));
    edSalePrice->SetValue(FLot.Prices.RoundedSalePrice());
    const auto Real = FLot.RealOverrate();
    lblRealOverrate->setText(Real ? Format("(%.2f)", {*Real}) : QString());
}

void TChangeSalePricesEditDlgForm::TakeOnChange(TDVEdit* Box, const QString& IfNegative,
                                                void (TLotPrices::*Take)(double))
{
    Box->OnValueChanged = [=, this](const QVariant&, const QVariant& Value) {
        const QString Refusal = Value.isNull()         ? "Не е въведена стойност!"
                                : Value.toDouble() < 0 ? IfNegative
                                : Value.toDouble() > LargestTypedAmount ? "Невалидна стойност за прод. цена!"
                                                                        : QString();
        if (Refusal.isEmpty())
            (FLot.*Take)(Value.toDouble());
        ShowPrices();
        if (!Refusal.isEmpty())
            throw EError(Refusal);
    };
}

void TChangeSalePricesEditDlgForm::acDrugReferenceExecute()
{
    if (TArticle Article; Article.Load(FLot.Lot.ARTICLE_ID))
        Article.Edit();
    FLot.ReadArticle();
    ShowArticleData();
}

void TChangeSalePricesEditDlgForm::acOkExecute()
{
    FLot.ReadArticle();
    QString Warnings;
    for (int No = 0; const QString& Text : FLot.Warnings())
        Warnings += Format("\n%d: %s", {++No, Text});
    if (!Warnings.isEmpty() &&
        !Confirm("Предупреждения:" + Warnings + "\n\nСигурни ли сте, че искате да продължите?"))
        return edOverrate->setFocus(Qt::TabFocusReason);
    const QString ParcelNo = cbParcelNo->currentText().trimmed();
    CheckStorable(ParcelNo);
    QDate Expiry = EnteredDay(*edeExpiryDate, FExpiry);
    const bool IsAgreed =
        (Expiry != FLot.Lot.EXPIRY_DATE || ParcelNo != FLot.Lot.PARCEL_NO) &&
        SettleExpiry(ParcelNo, KnownExpiry(FLot.Lot.ARTICLE_ID, ParcelNo, Expiry, FLot.Lot.ID), Expiry);
    FLot.Store(FProtocol, [&](TDeliveryItem& Lot) {
        Lot.PARCEL_NO = ParcelNo;
        Lot.EXPIRY_DATE = Expiry;
        Lot.IsExpiryAgreed = IsAgreed;
        Lot.CERTIFICATE_NO = edCertificateNo->Value().toString();
        Lot.CERTIFICATE_DATE = EnteredDay(*edeCertificateDate, FCertificateDate);
    });
    CloseWith(mrOk);
}
