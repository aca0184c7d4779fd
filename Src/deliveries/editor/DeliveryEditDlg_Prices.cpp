#include "Src/deliveries/editor/DeliveryEditDlg.h"

#include "Library/texts/Texts.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/Focus.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/parcels/Batches.h"

namespace {

bool RefuseIn(QWidget* Control, const QString& Message = {})
{
    if (!Message.isEmpty())
        ShowError(Message);
    if (auto* Edit = qobject_cast<QLineEdit*>(Control); TrySetFocus(Control) && Edit)
        Edit->selectAll();
    return false;
}

QString WarningsQuestion(const QStringList& Warnings)
{
    QString Text = "Предупреждения:";
    for (int At = 0; At < Warnings.size(); ++At)
        Text += Format("\n%d: %s", {At + 1, Warnings[At]});
    return Text + "\n\nСигурни ли сте, че искате да продължите?";
}

} // namespace

void TDeliveryEditDlgForm::SetUpPriceEntry()
{
    const struct {
        TDVEdit* Box;
        void (TLinePricing::*Take)(double);
        const char* Hint;
    } Boxes[] = {
        {edSupplierPrice, &TLinePricing::TakeSupplierPrice,
         "Доставна цена от търговеца на едро без ДДС.\nС клавиш 'Ins' се въвежда последната Цена ТЕ за стоката."},
        {edDiscount, &TLinePricing::TakeDiscount, "Отстъпка от търговеца на едро"},
        {edBuyPrice, &TLinePricing::TakeBuyPrice,
         "Покупна цена с ДДС - крайната цена след Отстъпка ТЕ и начислен ДДС"},
        {edOverrate, &TLinePricing::TakeOverrate,
         "В зависимост от настройките на програмата,\nтя се начислява върху Цена ТЕ или върху Покуп. цена с ДДС"},
        {edSalePrice, &TLinePricing::TakeSalePrice,
         "С клавиш 'Ins' се въвежда последната продажна цена за стоката."},
    };
    for (const auto& Each : Boxes) {
        Each.Box->setMaxLength(15);
        Each.Box->setAlignment(Qt::AlignRight);
        Each.Box->setToolTip(Each.Hint);
        Each.Box->OnValueChanged = [this, Each](const QVariant&, const QVariant&) {
            if (!HasArticle())
                return;
            const bool IsSound = CheckPriceBox(Each.Box);
            if (!IsSound)
                Each.Box->SetValue(0.0);
            (FPrices.*Each.Take)(Each.Box->Value().toDouble());
            ShowPrices();
            if (!IsSound)
                throw EAbort();
        };
    }
    connect(cbSticker, &QComboBox::activated, this, [this] { CheckSticker(); });
}

void TDeliveryEditDlgForm::ShowPrices()
{
    edSupplierPrice->SetValue(Round2(FPrices.SupplierUnitPrice));
    if (!FDelivery.IS_REBATE())
        edDiscount->SetValue(Round2(FPrices.LineDiscount));
    edBuyPrice->SetValue(RoundBuyPrice(Currency(FPrices.BuyPrice)).ToDouble());
    edOverrate->SetValue(Round2(FPrices.Overrate));
    edSalePrice->SetValue(FPrices.RoundedSalePrice());
    lblVAT->setText(Format("%.2f%%", {FPrices.VAT}));
    lblRealOverrate->setText(Format("%.2f%%", {FPrices.MarginPercent()}));
    lblMaxPrice->setText(Format("%.2f", {FPrices.MaxSalePriceOrDefault()}));
    if (auto* Box = qobject_cast<TDVEdit*>(focusWidget()))
        Box->selectAll(); // the user is about to type over it
}

// Ins types the article's last price, Home its fixed sale price.
bool TDeliveryEditDlgForm::ProposePrice(int Key)
{
    const bool InSalePrice = focusWidget() == edSalePrice;
    Currency Price;
    if (Key == Qt::Key_Insert && (InSalePrice || focusWidget() == edSupplierPrice)) {
        const TDeliveryPrices Last = GetArticleLastDeliveryPrices(FArticle->ID(), FDelivery.DeliveryKind());
        Price = InSalePrice ? Last.SalePrice : Last.SupplierUnitPrice;
    } else if (Key == Qt::Key_Home && InSalePrice) {
        Price =
            FDelivery.IsNZOK() ? FArticle->DEFAULT_NZOK_SALE_PRICE() : FArticle->DEFAULT_DIRECT_SALE_PRICE();
    } else {
        return false;
    }
    (InSalePrice ? edSalePrice : edSupplierPrice)->setText(FormatFloat("0.00", Price));
    return true;
}

// False when the price can't stay so, which the user has been told.
bool TDeliveryEditDlgForm::CheckPriceBox(TDVEdit* Box)
{
    const double Value = Box->Value().toDouble();
    QString Fault;
    if (Box->Value().isNull())
        Fault = "Не е въведена стойност!";
    else if (Value < 0 && Box == edOverrate)
        return Confirm("Надценката е отрицателна!\r\nЖелаете ли да продължите?");
    else if (Value < 0)
        Fault =
            Box == edDiscount ? "Отстъпката не може да е отрицателна!" : "Цената не може да е отрицателна!";
    else if (Box == edDiscount && Value > 100)
        Fault = "Отстъпката не може да е повече от 100%!";
    else if (Box == edOverrate && Value > 99999.99)
        Fault = "Процентът надценка не може да е по-голям от 99999.99!";
    else if (Value > LargestTypedAmount)
        Fault = "Цената е твърде голяма!";
    else if (Box == edSalePrice && Value == 0 && !(FDelivery.IsNZOK() && FArticle->IS_FREE()))
        Fault = "Продажната цена не може да бъде нула!";
    else if (Box == edSalePrice)
        OfferMaxSalePrice();
    if (!Fault.isEmpty())
        ShowError(Fault);
    return Fault.isEmpty();
}

void TDeliveryEditDlgForm::OfferMaxSalePrice()
{
    const Currency Max = FArticle->DIRECT_SALE_MAX_PRICE();
    if (FDelivery.IsNZOK() || !FArticle->IS_MEDICINE() || Max <= 0 ||
        Currency(edSalePrice->Value().toDouble()) <= Max)
        return;
    if (Confirm(
            "Продажната цена надвишава максималната цена на стоката\r\nспоред списъка на лекарствените продукти, които се отпускат\r\n"
            "без лекарско предписание!\r\nЖелаете ли цената да бъде ограничена до максималната?",
            mtWarning)) {
        FPrices.TakeSalePrice(Max.ToDouble());
        ShowPrices();
    }
}

bool TDeliveryEditDlgForm::CheckSticker()
{
    return !FDelivery.IsNZOK() || !IsStickerRequired() || IsValidStickerCode(cbSticker->currentText()) ||
           RefuseIn(cbSticker, "Въведете валиден стикер на стоката!");
}

bool TDeliveryEditDlgForm::CheckLine()
{
    ShowPrices();
    for (TDVEdit* Box : {edSupplierPrice, edDiscount, edBuyPrice, edOverrate, edSalePrice})
        if (!CheckPriceBox(Box))
            return RefuseIn(Box->isEnabled() ? Box : edSupplierPrice);
    if (!CheckSticker())
        return false;

    QStringList Warnings = FPrices.Warnings();
    if (FDelivery.IsNZOK() && cbParcelNo->currentText().trimmed().isEmpty())
        Warnings.prepend("Не е въведен номер на партида!\r\nПозицията ще бъде заведена с празна партида!");
    if (FindBatch(FArticle->ID(), cbParcelNo->currentText(), edeExpiryDate->Value().toDate()).IsBlocked)
        Warnings.prepend("Партидата е блокирана!\r\nСтоката няма да може да се продава.");
    if (!Warnings.isEmpty() && !Confirm(WarningsQuestion(Warnings), mtWarning))
        return RefuseIn(edQuantity);

    CheckExpiry();
    const QDate Expiry = edeExpiryDate->Value().toDate();
    if (Expiry.isValid() && Expiry <= N18Date() &&
        !ConfirmWithCare(
            "ВНИМАНИЕ !\n\nСрокът на годност е изтекъл!\n\nСигурни ли сте, че искате да продължите?"))
        return RefuseIn(edeExpiryDate);
    if (FQuantity <= 0)
        return RefuseIn(edQuantity, "Доставеното количество трябва да е по-голямо от 0!");
    return cbShelf->KeyValue() >= 0 || RefuseIn(cbShelf, "Не е въведено наименование на рафта");
}

// Asks when the batch is known with another expiry, from the shelf or from another line. Within the same
// month the known day stays, since the box only takes months.
void TDeliveryEditDlgForm::CheckExpiry()
{
    const QString No = cbParcelNo->currentText().trimmed();
    QDate Entered = edeExpiryDate->Value().toDate();
    FIsExpiryAgreed = FEdited && FEdited->IsExpiryAgreed;
    if (FEdited && FEdited->ARTICLE_ID == FArticle->ID() && FEdited->PARCEL_NO == No &&
        IsSameMonth(FEdited->EXPIRY_DATE, Entered))
        return;
    QDate Known = KnownExpiry(FArticle->ID(), No, Entered, FEdited ? FEdited->ID : -1);
    for (const TDeliveryLine& Line : FLines)
        if (&Line != FEdited && Line.ARTICLE_ID == FArticle->ID() && IsSameBatch(Line.PARCEL_NO, No))
            Known = Line.EXPIRY_DATE;
    FIsExpiryAgreed = !IsSameMonth(Entered, Known) && SettleExpiry(No, Known, Entered);
    edeExpiryDate->SetValue(Entered);
}

void TDeliveryEditDlgForm::acSetOverrateForAllItemsExecute()
{
    QString Text = QString::number(CurrentLine()->OVERRATE);
    if (!InputQueryDlg("Въведете % надценка", "Надценка (%) :", Text))
        return;
    bool IsNumber = false;
    const double Percent = Text.replace(',', '.').toDouble(&IsNumber);
    if (!IsNumber || !(Percent > -100 && Percent <= 99999.99))
        throw EConvertError(Format("„%s“ не е процент надценка.", {Text}));

    ClearLine();
    TLinePricing Prices(FDelivery);
    TArticle Article;
    QStringList Warnings;
    std::vector<std::tuple<TDeliveryLine*, double, Currency>> Priced;
    for (TDeliveryLine& Line : FLines) {
        Article.LoadForNHIFDate(Line.ARTICLE_ID, N18Date());
        Prices.SetArticle(Article);
        Prices.ReadFrom(Line);
        Prices.TakeOverrate(Percent);
        if (Prices.RoundedSalePrice() <= 0) // goods that came free keep their price
            continue;
        for (const QString& Warning : Prices.Warnings())
            Warnings += Line.ARTICLE_NAME + ": " + Warning;
        Priced.emplace_back(&Line, Round2(Prices.Overrate), Prices.RoundedSalePrice());
    }
    if (!Warnings.isEmpty() && !Confirm(WarningsQuestion(FirstFew(Warnings)), mtWarning))
        return;
    for (const auto& [Line, Overrate, Price] : Priced) {
        Line->OVERRATE = Overrate;
        Line->SALE_PRICE = Price;
        Line->IsModified = true;
    }
    LinesChanged(CurrentLine());
}
