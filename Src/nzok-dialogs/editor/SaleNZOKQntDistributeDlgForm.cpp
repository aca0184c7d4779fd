#include "Src/nzok-dialogs/editor/SaleNZOKQntDistributeDlgForm.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/Stock.h"

#include <QApplication>
#include <QStyle>

namespace {

constexpr int ExpiresSoonDays = 30;

QStringList SuppliersStickers()
{
    const auto Rows = OpenQuery(R"(SELECT STICKER
                                   FROM SUPPLIER
                                   WHERE STICKER IS NOT NULL
                                   GROUP BY STICKER
                                   ORDER BY MIN(IIF(STICKER IN ('', '00'), STICKER, NAME)))");
    QStringList Stickers;
    for (; !Rows->IsEof(); Rows->Next())
        Stickers += Rows->Field("STICKER").AsString();
    return Stickers;
}

// Raises when a lot lacks the wholesaler's code that the fund wants for goods invoiced before a certain day.
void DemandStickerOfOldLot(const TLot& Lot)
{
    const QDate Invoiced = Lot.InvoiceDate.isValid() ? Lot.InvoiceDate : Lot.DeliveryDate.date();
    if (Lot.DeliveryType == StoreID(dkNZOK) && Invoiced.isValid() &&
        Invoiced < GetNZOKWholesalerCodeNotRequiredStartDate() && !IsValidStickerCode(Lot.Sticker))
        throw EError("Въведете валиден стикер на стоката!");
}

} // namespace

TSaleNZOKQntDistributeDlgForm::TSaleNZOKQntDistributeDlgForm(TNZOKDistribution& Distribution, QWidget* Owner)
    : TLotsForm(Distribution.Line.Article, Distribution.Lots, Owner),
      FDistribution(Distribution),
      FRequestedQuantity(Distribution.Quantity)
{
    FGrid->WholePacksOnly = Distribution.Line.IsPackOnly();
    FGrid->CheckSticker = DemandStickerOfOldLot;
    if (AppOptions->AllowPrescStickerChange())
        FGrid->AllowStickerChange(SuppliersStickers());
    for (const char* Field : {"DEL_TYPE_NAME", "SHELF_NAME"})
        FGrid->dgrSticker->Change(Field, Hidden(false));
    FGrid->dgrSticker->OnCell = [Today = N18Date()](TGridCell& Cell) {
        const QDate Expiry = Cell["EXPIRY_DATE"].toDate();
        if (!Expiry.isValid() || Today.daysTo(Expiry) >= ExpiresSoonDays)
            return;
        Cell.Background = QColor(255, 170, 170);
        // A picture marks the lot as well: the oldest one is proposed, and as the current row its colour
        // hides any other.
        if (Cell.Is("PARCEL_NO"))
            Cell.Picture = QApplication::style()->standardIcon(QStyle::SP_MessageBoxWarning);
    };
    acLinkedNZOKArticlesTransfer->setToolTip("Трансфериране на наличности по свързани стоки - НЗОК");
    LayOut({acLinkedNZOKArticlesTransfer});
}

bool TSaleNZOKQntDistributeDlgForm::Execute()
{
    const TArticle& Article = FDistribution.Line.Article;
    Distribute();
    if (FDistribution.Lots.isEmpty() && !HasNZOKStockForMappedCodes(Article.NZOK_CODE())) {
        QStringList Told{Format("Недостатъчно количество на %s.", {Article.CYR_NAME()})};
        if (FDistribution.Line.AvailableQuantity() > 0) // there was stock when the medicine was chosen
            Told += "Вероятно междувременно е продадена на друго гише.";
        Told += {FDistribution.Line.FreeStoreNote(), HeldBackNote(Article.ID(), dkNZOK)};
        Told.removeAll({});
        throw EError(Told.join("\r\n"));
    }
    if (FDistribution.Lots.isEmpty())
        acLinkedNZOKArticlesTransferExecute();
    if (ShowModal() != mrOk)
        return false;
    try {
        FDistribution.SaveChangedStickers();
    } catch (const EError& Error) {
        throw EError("Грешка при актуализирането на стикерите!\r\n" + Error.Message());
    }
    FDistribution.ApplyToLine(GeneralOptions->AutoTransferPrescrQts());
    return true;
}

void TSaleNZOKQntDistributeDlgForm::Distribute()
{
    FDistribution.Quantity = FRequestedQuantity;
    FDistribution.Distribute();
    Propose(FDistribution.Quantity, IsDistributedByStickers() ? "стикери" : "доставки");
}

void TSaleNZOKQntDistributeDlgForm::acLinkedNZOKArticlesTransferExecute()
{
    TPrescriptionItem& Line = FDistribution.Line;
    if (!ExecuteLinkedNZOKArticlesTransfer(Line.Article.NZOK_CODE(),
                                           Line.Prescription.IsSpecialPrescription(), 0, false))
        return;
    Line.ReloadAvailableQuantity();
    Distribute();
}
