#include "Src/deliveries/editor/DeliveryEditDlg.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/deliveries/editor/DeliveryArticles.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/parcels/Batches.h"

#include <QScopedValueRollback>

namespace {

int FactorOf(const TArticleMeasures& Measures)
{
    return Measures.empty() ? 1 : Measures.back().Factor;
}

bool MayDeleteLot(int LotID)
{
    const TParams Lot{{"ID", LotID}};
    RefuseLotThatWentOn(LotID);
    const QStringList Documents = FillStringsFromQuery(R"(SELECT DISTINCT T.NAME
                                                          FROM INV_COR_ITEM I
                                                          JOIN INV_COR C ON C.ID = I.INV_COR_ID
                                                          JOIN N_INV_COR_TYPE T ON T.ID = C.DOCUMENT_TYPE_ID
                                                          WHERE I.DELIVERY_ITEM_ID = :ID)",
                                                       "NAME", Lot);
    return Documents.isEmpty() ||
           Confirm(Format(
               "Към тази позиция съществува %s!\r\nАко я изтриете, информацията там за тази позиция ще бъде също изтрита\r\n\r\nЖелаете ли да изтриете позицията?",
               {Documents.join(" и ")}));
}

// Converts a quantity to another atomic measure. A remainder that doesn't make a whole one is dropped.
int RescaledQuantity(int Quantity, int OldFactor, int NewFactor)
{
    const int Rescaled = int(qint64(Quantity) * NewFactor / OldFactor);
    if (Rescaled > 0 || Quantity == 0)
        return Rescaled;
    return Confirm(
               "Изтрили сте мярката на стоката, с която тя е заведена \nи доставеното кол. не може да бъде преизчислено към следващата мярка!\n"
               "Желаете ли дост. кол да се коригира автоматично до следващата мярка?")
               ? 1
               : 0;
}

} // namespace

void TDeliveryEditDlgForm::ShowLines(const TDeliveryLine* Current)
{
    const THeldStill Still(FView);
    const QScopedValueRollback<TDeliveryLine*> NotLeft(FEdited, nullptr);
    FView.Refresh();
    if (Current)
        FView.GoTo(FLines.RowId(FLines.IndexOf(*Current)));
}

void TDeliveryEditDlgForm::LinesChanged(const TDeliveryLine* Current)
{
    FLinesChanged = true;
    ShowLines(Current);
    ShowTotals();
    if (OnLinesChanged)
        OnLinesChanged();
}

// Adds the line in work, or confirms the edited one. False when it stays in work.
bool TDeliveryEditDlgForm::PostLine()
{
    if (!CheckLine() || !FollowMeasures() || (FEdited && !KeepsWhatWasTaken()))
        return false;
    TDeliveryLine& Line = FEdited ? *FEdited : FLines.Add();
    if (!FEdited)
        Line.IS_NOT_FOR_SALE = FDelivery.NotForSaleByDefault;
    WriteLine(Line);
    ClearLine();
    LinesChanged(&Line);
    return true;
}

// Follows what another workstation has changed of the article's
// measures. False when the quantity must be typed anew.
bool TDeliveryEditDlgForm::FollowMeasures()
{
    const TArticleMeasures Now = LoadArticleMeasures(FArticle->ID());
    if (Now == FMeasures)
        return true;
    if (IndexOfMeasure(Now, cbMeasure->KeyValue()) < 0)
        ShowWarning(
            "Текущо избраната мярка за завеждане е била изтрита от друго работно място.\r\nЩе бъде променена автоматично на най-голямата, указана за стоката!");
    const qint64 Scaled = qint64(FQuantity) * FactorOf(Now);
    const bool Fits = Scaled % FactorOf(FMeasures) == 0;
    FQuantity = int(Scaled / FactorOf(FMeasures));
    FMeasures = Now;
    ShowMeasures(cbMeasure->KeyValue());
    if (FEdited)
        Rescale(*FEdited);
    if (!Fits) {
        ShowWarning(
            "ВНИМАНИЕ! От друго работно място са направени промени по мерните единици на избраната стока.\r\n"
            "Промените не позволяват количеството да бъде преизчислено автоматично.\r\n"
            "Редактирайте отново стоката, като укажете необходимото количество!");
        edQuantity->setFocus();
    }
    return Fits;
}

// Brings a line of the article in work to its present
// measures. The stored lot was rescaled when they changed.
void TDeliveryEditDlgForm::Rescale(TDeliveryLine& Line)
{
    const int Factor = FactorOf(FMeasures);
    if (Line.ARTICLE_ID != FArticle->ID())
        return;
    if (!Line.ConvertToFactor(Factor)) {
        const int Quantity = RescaledQuantity(Line.QUANTITY, Line.Factor(), Factor);
        TDeliveryItem Stored;
        if (Stored.Load(Line.ID) && Line.Loaded) {
            const auto Loaded = std::make_shared<TDeliveryItem>(*Line.Loaded);
            Loaded->QUANTITY = Stored.QUANTITY;
            Loaded->AFACTOR = Factor;
            Line.Loaded = Loaded;
        }
        Line.QUANTITY = Stored.QUANTITY;
        Line.QUANTITY_LEFT = Stored.QUANTITY_LEFT;
        Line.AFACTOR = Factor;
        Line.ChangeQuantity(Quantity);
        Line.IsModified = FLinesChanged = FDelivery.ItemsChanged = true;
    }
    if (IndexOfMeasure(FMeasures, Line.MEASURE_ID) < 0)
        Line.MEASURE_ID = FMeasures.front().ID;
    Line.ReadArticle();
}

// Brings a line that isn't stored yet to the rate in its article's card, which may have been corrected since.
void TDeliveryEditDlgForm::FollowVAT(TDeliveryLine& Line)
{
    if (Line.ID > 0 || Line.ARTICLE_ID != FArticle->ID())
        return;
    TLinePricing Prices(FDelivery);
    Prices.SetArticle(*FArticle);
    if (Prices.EffectiveVAT() == Line.VAT)
        return; // a supplier's file has finer prices than are written here
    Prices.ReadFrom(Line);
    Prices.VAT = Line.VAT;
    Prices.TakeVAT(FArticle->VAT());
    Prices.WriteTo(Line);
}

// Refuses a quantity below what was sold of the lot. What customers have returned counts as sold: their
// credit notes may yet be deleted.
bool TDeliveryEditDlgForm::KeepsWhatWasTaken()
{
    TDeliveryItem Stored;
    if (FQuantity >= FEdited->QUANTITY || !Stored.Load(FEdited->ID))
        return true;
    const int Returned = -GetQueryValue(R"(SELECT SUM(C.DELTA_QUANTITY)
                                           FROM SALE_ITEM S
                                           JOIN SALE_COR_ITEM C ON C.SALE_ITEM_ID = S.ID
                                           WHERE S.DELIVERY_ITEM_ID = :ID)",
                                        {{"ID", Stored.ID}})
                              .toInt();
    const int Taken = Stored.QUANTITY - Stored.QUANTITY_LEFT + Returned;
    if (FQuantity >= Taken)
        return true;
    ShowError(
        "По тази позиция има продажби!\r\nКоличеството не може да бъде редактирано на по-малко от вече продаденото.");
    FQuantity = Taken;
    ShowQuantity();
    edQuantity->setFocus();
    edQuantity->selectAll();
    return false;
}

void TDeliveryEditDlgForm::WriteLine(TDeliveryLine& Line)
{
    const auto Worth = [&Line] { return std::tuple(Line.QUANTITY, Line.AFACTOR, Line.BUY_PRICE, Line.VAT); };
    const auto Before = Worth();
    Line.SetArticle(*FArticle);
    Line.AFACTOR = FactorOf(FMeasures);
    Line.MEASURE_ID = cbMeasure->KeyValue();
    Line.ChangeQuantity(FQuantity);
    FPrices.WriteTo(Line);
    Line.REBATE = FDelivery.IS_REBATE() ? Round2(edDiscount->Value().toDouble()) : 0;
    Line.PARCEL_NO = cbParcelNo->currentText().trimmed();
    if (const QDate Expiry = edeExpiryDate->Value().toDate();
        !FEdited || !IsSameMonth(Expiry, Line.EXPIRY_DATE)) // the box only knows months
        Line.EXPIRY_DATE = Expiry;
    Line.IsExpiryAgreed = FIsExpiryAgreed;
    Line.CERTIFICATE_NO = edCertificateNo->text().trimmed();
    Line.CERTIFICATE_DATE = edeCertificateDate->Value().toDate();
    Line.SHELF_ID = cbShelf->KeyValue();
    Line.STICKER = cbSticker->currentText();
    Line.EMVSInfo = FPacks;
    Line.IsModified = true;
    Line.ReadArticle();
    FDelivery.ItemsChanged |= Worth() != Before;
}

void TDeliveryEditDlgForm::EditLine(TDeliveryLine& Line)
{
    BeginLine(Line.ARTICLE_ID);
    if (IndexOfMeasure(FMeasures, Line.MEASURE_ID) < 0)
        ShowWarning("Мярката на стоката, с която е заведена, не може да бъде намерена!");
    Rescale(Line);
    FollowVAT(Line);
    FEdited = &Line;
    FPacks = Line.EMVSInfo;
    FQuantity = Line.QUANTITY;
    ShowMeasures(Line.MEASURE_ID);
    FPrices.ReadFrom(Line);
    edDiscount->SetValue(Round2(Line.REBATE));
    ShowPrices();
    if (QLineEdit* Batch = cbParcelNo->lineEdit(); Line.PARCEL_NO.size() > Batch->maxLength())
        Batch->setMaxLength(int(Line.PARCEL_NO.size())); // a supplier's file may bring a longer number
    cbParcelNo->setEditText(Line.PARCEL_NO);
    edeExpiryDate->SetValue(Line.EXPIRY_DATE);
    edCertificateNo->SetValue(Line.CERTIFICATE_NO);
    edeCertificateDate->SetValue(Line.CERTIFICATE_DATE);
    cbShelf->setCurrentIndex(cbShelf->findData(Line.SHELF_ID));
    cbSticker->setCurrentIndex(
        cbSticker->findText(Line.STICKER == "00" && IsStickerRequired() ? DistributorSticker : Line.STICKER));
    lblEdit->show();
}

void TDeliveryEditDlgForm::OpenClickedLine(const QString& Field)
{
    TDeliveryLine* Clicked = CurrentLine();
    if (!Clicked || (HasArticle() && !PostLine()))
        return;
    ShowLines(Clicked);
    EditLine(*Clicked);
    if (Field == "EMVS_STATUS" && Clicked->EMVS_PRODUCT)
        ShowLinePacks();
}

void TDeliveryEditDlgForm::acDeleteExecute()
{
    if (HasArticle() && !dgrDeliveryItems->hasFocus()) // nobody means a line in the list below
        return ClearLine();
    const TDeliveryLine& Line = *CurrentLine();
    if (!Confirm("Сигурни ли сте, че желаете да изтриете позицията?\r\n" + Line.ARTICLE_NAME))
        return;
    if (HasArticle())
        ClearLine();
    if (Line.ID > 0) { // what isn't stored moves nothing, and would keep the other lines from being stored
        CheckArticleMayMove(Line.ARTICLE_ID, FDelivery.DeliveryKind());
        if (!MayDeleteLot(Line.ID))
            return;
    }
    if (FLines.Count() == 1 && FDelivery.HasPayments())
        throw EError("Към доставката има плащания!\nПоследната позиция не може да бъде изтрита");
    FView.Delete();
    FDelivery.ItemsChanged = true;
    LinesChanged(CurrentLine());
}

void TDeliveryEditDlgForm::acArticleInfoExecute()
{
    TArticle Copy;
    if (!Copy.Load(FArticle->ID()) || !Copy.Edit())
        return;
    const double OldRate = FArticle->VAT(), Invoiced = FPrices.VAT;
    FArticle->LoadForNHIFDate(Copy.ID(), N18Date());
    FPrices.SetArticle(*FArticle);
    FPrices.VAT = Invoiced; // a stored line keeps it, unless the card was corrected just now
    if (FArticle->VAT() != OldRate)
        FPrices.TakeVAT(FArticle->VAT());

    const int OldFactor = FactorOf(std::exchange(FMeasures, FArticle->Measures()));
    const bool IsAsInLine =
        FEdited && FEdited->ARTICLE_ID == FArticle->ID() && FQuantity == FEdited->QUANTITY;
    for (TDeliveryLine& Line : FLines) {
        Rescale(Line);
        FollowVAT(Line);
    }
    FQuantity = IsAsInLine ? FEdited->QUANTITY : RescaledQuantity(FQuantity, OldFactor, FactorOf(FMeasures));
    ShowLines(CurrentLine());
    ShowTotals();
    ShowArticleDetails();
}
