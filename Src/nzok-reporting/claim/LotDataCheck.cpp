#include "Src/nzok-reporting/claim/LotDataCheck.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/file/ReportChecks.h"
#include "Src/shared-ui/lists/GUIGenerator.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QSet>

namespace {

const TColumnWord AsToolTip = Coloured(QColor(255, 255, 225));

std::unique_ptr<TGUIGenerator> NewLotDataForm(bool ReadOnly)
{
    using enum TFieldType;
    const TColumnWord MayEnter = Editable(!ReadOnly), Marked = ReadOnly ? Editable(false) : AsToolTip;
    return std::make_unique<TGUIGenerator>(
        "Проверка за липсващи данни за партидни номера", "NZOKLotDataCheck",
        TFieldDefs{{"PRESCRIPTION_NO", Integer},
                   {"SALE_DATE", DateTime},
                   {"DELIVERY_ITEM_ID", Integer},
                   {"DOCUMENT_NO", Integer},
                   {"DEL_TYPE_NAME", String, 10},
                   {"DEL_DATE", DateTime},
                   {"INVOICE_NO", String, 20},
                   {"INVOICE_DATE", Date},
                   {"PARCEL_ID", Integer},
                   {"PARCEL_NO", String, 20},
                   {"EXPIRY_DATE", Date},
                   {"ARTICLE_ID", Integer},
                   {"ARTICLE_NAME", String, 100},
                   {"NZOK_CODE", String, 10}},
        TGridColumns{{"PRESCRIPTION_NO", "Рецепта|Номер", 8},
                     {"SALE_DATE", "Рецепта|Дата на обсл.", 15, "dd.mm.yyyy hh:nn"},
                     {"DOCUMENT_NO", "Доставка|Номер", 7},
                     {"DEL_TYPE_NAME", "Доставка|Тип", 8},
                     {"DEL_DATE", "Доставка|Дата", 10, "dd.mm.yyyy"},
                     {"INVOICE_NO", "Доставка|Ф-ра No", 12},
                     {"INVOICE_DATE", "Доставка|Ф-ра Дата", 10},
                     {"PARCEL_NO", "Партида|Номер", 15, MayEnter, Marked},
                     {"EXPIRY_DATE", "Партида|Срок на годност", 12, MayEnter, Marked},
                     {"ARTICLE_ID", "Стока|Код", 8},
                     {"ARTICLE_NAME", "Стока|Наименование", 30},
                     {"NZOK_CODE", "Стока|НЗОК Код", 9}});
}

void FillWithMissing(TMemTable& Rows, QDate First, QDate Last)
{
    const TProgressMessage Progress("Проверка на данни за партиди ...");
    QSet<int> Listed;
    const TFundClaim Claim(DM->MainTransaction, First, Last);
    for (const auto& P : Claim.Prescriptions())
        for (const auto& Line : P.Lines)
            for (const TSoldPack& Pack : Line.Packs) {
                if (!Pack.BatchID.isEmpty() || Listed.contains(Pack.DeliveryItemID))
                    continue;
                Listed << Pack.DeliveryItemID;
                const auto Lot = OpenQuery("SELECT * FROM LOT WHERE ID = :ID", {{"ID", Pack.DeliveryItemID}});
                Rows.AppendRow({P.No, P.SaleDate, Pack.DeliveryItemID, (*Lot)["DOCUMENT_NO"].Value(),
                                DeliveryTypeShortName((*Lot)["DEL_TYPE_ID"].AsInteger()),
                                (*Lot)["DEL_DATE"].Value(), (*Lot)["INVOICE_NO"].Value(),
                                (*Lot)["INVOICE_DATE"].Value(), (*Lot)["PARCEL_ID"].Value(),
                                (*Lot)["PARCEL_NO"].Value(), (*Lot)["EXPIRY_DATE"].Value(), Line.ArticleID,
                                Line.ArticleName, Line.NZOKCode});
            }
    Rows.First();
}

// The batch may be known from another delivery of the article, and with it the date that nobody has typed.
void StoreBatch(TDataSet& Row)
{
    TDeliveryItem Lot;
    Lot.ARTICLE_ID = Row["ARTICLE_ID"].AsInteger();
    Lot.PARCEL_NO = Row["PARCEL_NO"].AsString().trimmed();
    Lot.EXPIRY_DATE = Row["EXPIRY_DATE"].AsDate();
    int ParcelID = -1;
    ChangeDatabase({lkStock, lkArticles}, [&] {
        if (Lot.EXPIRY_DATE.isNull())
            Lot.EXPIRY_DATE =
                GetQueryValue(
                    "SELECT EXPIRY_DATE FROM PARCEL WHERE ARTICLE_ID = :ARTICLE AND PARCEL_NO = :NO",
                    {{"ARTICLE", Lot.ARTICLE_ID}, {"NO", Lot.PARCEL_NO}})
                    .toDate();
        ParcelID = FindOrCreateParcel(Lot);
        ExecSQL("UPDATE DELIVERY_ITEM SET PARCEL_ID = :PARCEL WHERE ID = :ID",
                {{"PARCEL", ParcelID}, {"ID", Row["DELIVERY_ITEM_ID"].Value()}});
    });
    Row["PARCEL_ID"] = ParcelID;
    Row["EXPIRY_DATE"] = Lot.EXPIRY_DATE.isValid() ? QVariant(Lot.EXPIRY_DATE) : QVariant();
}

} // namespace

void ShowNZOKLotDataCheck(bool ReadOnly, QDate Last, QDate First)
{
    const auto Form = NewLotDataForm(ReadOnly);
    FillWithMissing(Form->Rows, First, Last);
    if (Form->Rows.IsEmpty()) {
        ShowInfo(Format("Няма позиции с липсващи данни за партидни номера за период %s - %s!",
                        {First.toString("dd.MM.yyyy"), Last.toString("dd.MM.yyyy")}));
        return;
    }
    if (ReadOnly)
        ShowWarning("Потребителят няма право за редактиране на складови разписки.\r\n"
                    "Ще можете да използвате данните от проверката само справочно.");
    else
        Form->Rows.BeforePost = [&] {
            StoreBatch(Form->Rows);
            Form->Grid().SetCurrentField("PARCEL_NO"); // the next one is typed below it
        };
    Form->Grid().SetCurrentField("PARCEL_NO");
    Form->ShowModal();
}
