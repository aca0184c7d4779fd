#include "Src/deliveries/document/Delivery.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Inventorisation.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QPointer>

void TDelivery::Change(const std::function<void()>& Work)
{
    // The unit of the caller may fail later, when this object is gone.
    const auto Restore = [Self = QPointer(this), WasModified = IsModified(),
                          Before = std::tuple(FID, FDOCUMENT_NO, Items, FKnownItems, ItemsChanged)] {
        if (!Self)
            return;
        std::tie(Self->FID, Self->FDOCUMENT_NO, Self->Items, Self->FKnownItems, Self->ItemsChanged) = Before;
        Self->SetModified(WasModified);
    };
    std::vector<TLock> Locks{lkStock, lkArticles};
    if (std::ranges::any_of(Items, [](const TDeliveryItem& Item) { return Item.EMVSInfo.ItemsCount() > 0; }))
        Locks.insert(Locks.end(), {lkLineVerification, lkDeliveryVerification});
    ChangeDatabase(Locks, [&] {
        OnRollback(Restore);
        Work();
    });
}

bool TDelivery::Save()
{
    bool Stored = false;
    Change([&] {
        CheckItemsMayMove();
        CheckMeasureFactors();
        Stored = IsNew() ? Insert() : Update();
        SaveItemChecks();
        SaveEMVSInfo();
        ItemsChanged = false;
        SetModified(false);
    });
    return Stored;
}

// Refuses articles that are being counted: an inventory may have begun since the lines were entered.
void TDelivery::CheckItemsMayMove() const
{
    QList<int> Moved;
    for (const TDeliveryItem& Item : Items)
        if (Item.ID < 0 || (Item.IsModified && (!Item.Loaded || Item.QUANTITY != Item.Loaded->QUANTITY)))
            Moved += Item.ARTICLE_ID;
    CheckArticlesMayMove(Moved, DeliveryKind());
}

// Converts lines whose article has got other measures from another workstation meanwhile.
void TDelivery::CheckMeasureFactors()
{
    for (TDeliveryItem& Item : Items) {
        if (Item.ID > 0 && !Item.IsModified)
            continue;
        if (Item.ID < 0)
            RefuseReplacedArticle(Item.ARTICLE_ID);
        const TArticleMeasures Measures = LoadArticleMeasures(Item.ARTICLE_ID);
        const TArticleMeasure* Atomic = FindAtomicMeasure(Measures);
        if (!Atomic)
            throw EError(Format("За стока с код %d не е открита атомарна мярка!", {Item.ARTICLE_ID}));
        if (Item.ID < 0 && Item.MEASURE_ID > 0 && IndexOfMeasure(Measures, Item.MEASURE_ID) < 0)
            throw EError(
                Format("Възникна грешка при запазване данните на позиция от доставката с наименование: \r%s\r"
                       "Вероятно мярката на стоката, с която е заведена, вече е изтрита от базата данни!",
                       {Item.ARTICLE_NAME}));
        if (Item.AFACTOR == 0)
            Item.AFACTOR = Atomic->Factor;
        if (!Item.ConvertToFactor(Atomic->Factor))
            throw EError(Format("ВНИМАНИЕ! Мерките за стока %s са били променени от друг компютър%s!\r\n"
                                "Количествата НЕ МОГАТ да бъдат преизчислени автоматично.\r\n"
                                "Влезте в доставката и редактирайте количествата с подходящите такива!",
                                {Item.ARTICLE_NAME, IsVirelanMode() ? " или друг обект от веригата" : ""}));
    }
}

bool TDelivery::Insert()
{
    if (Items.empty())
        return false;
    SetDOCUMENT_NO(GetQueryValue(R"(SELECT FIRST 1 DOCUMENT_NO FROM DELIVERY
                                    WHERE DEL_TYPE_ID = :TYPE
                                    ORDER BY DEL_TYPE_ID DESC, DOCUMENT_NO DESC)",
                                 {{"TYPE", DEL_TYPE_ID()}})
                       .toInt() +
                   1);
    RecalcTotals();
    Table().Store(*this);
    StoreItems();
    return true;
}

bool TDelivery::Update()
{
    QSet<int> Removed = FKnownItems;
    for (const TDeliveryItem& Item : Items)
        Removed -= Item.ID;
    for (int ItemID : Removed)
        DeleteDeliveryItem(ItemID);

    const size_t Own = Items.size();
    LoadItems(); // lines that other workstations have added meanwhile stay
    if (Items.empty()) {
        CheckHasNoPayments(ID(), sdDelivery);
        DeleteCorrectionsOf(ID());
        Table().Delete(ID());
        return false;
    }
    ItemsChanged |= !Removed.isEmpty() || Items.size() != Own;
    StoreItems();
    RecalcTotals();
    if (IsModified()) {
        RefuseDayAfterFirstMove(DEL_DATE().date());
        QList<int> Articles;
        std::ranges::transform(Items, std::back_inserter(Articles), &TDeliveryItem::ARTICLE_ID);
        KeepCounted(Articles, [this] { Table().Store(*this); });
    }
    return true;
}

// Refuses a day after goods of the delivery were first sold or moved: they were there by then.
void TDelivery::RefuseDayAfterFirstMove(QDate Day) const
{
    const QVariantList Moved =
        GetQueryValue(
            R"(SELECT FIRST 1 A.CYR_NAME, (SELECT MIN(MOVED_AT) FROM STOCK_MOVE WHERE LOT_ID = L.ID AND SOURCE > 1)
               FROM DELIVERY D
               JOIN DELIVERY_ITEM L ON L.DELIVERY_ID = D.ID
               JOIN ARTICLE A ON A.ID = L.ARTICLEID
               WHERE D.ID = :ID AND CAST(D.DEL_DATE AS DATE) < :DAY_OF
                 AND EXISTS (SELECT 1 FROM STOCK_MOVE WHERE LOT_ID = L.ID AND SOURCE > 1 AND MOVED_AT < :DAY_OF))",
            {{"ID", ID()}, {"DAY_OF", Day}})
            .toList();
    if (!Moved.isEmpty())
        throw EWrongDay(Format("От %s е взето още на %s.\r\nРазписката не може да е с по-късна дата.",
                               {Moved[0], FormatDateTime("dd.mm.yyyy", Moved[1].toDateTime())}));
}

bool TDelivery::GiveBackLinesThatWentOn()
{
    const size_t Before = Items.size();
    for (const int ItemID : FKnownItems)
        if (std::ranges::find(Items, ItemID, &TDeliveryItem::ID) == Items.end() &&
            QueryHasRows("SELECT 1 FROM RDB$DATABASE WHERE FN_LOT_WENT_ON(:ID) IS NOT NULL",
                         {{"ID", ItemID}})) {
            TDeliveryItem& Item = Items.emplace_back();
            Item.Load(ItemID);
            Item.EMVSInfo.LoadFromDB(ItemID);
        }
    return Items.size() > Before;
}

void TDelivery::StoreItems()
{
    for (TDeliveryItem& Item : Items) {
        Item.DELIVERY_ID = ID();
        if (!IS_TAXED())
            Item.VAT = 0;
        if (Item.ID < 0)
            Item.Insert();
        else if (Item.IsModified)
            Item.Update();
        FKnownItems += Item.ID;
    }
}

void TDelivery::SaveItemChecks() const
{
    for (const TDeliveryItem& Item : Items)
        if (Item.IsChecked)
            ExecSQL("UPDATE OR INSERT INTO DELIVERY_ITEM_CHECK (ID) VALUES (:ID)", {{"ID", Item.ID}});
}

void TDelivery::KeepChecksAndPacks(const std::vector<TDeliveryItem>& Lines)
{
    for (TDeliveryItem& Item : Items)
        if (const auto Line = std::ranges::find(Lines, Item.ID, &TDeliveryItem::ID); Line != Lines.end()) {
            Item.IsChecked = Line->IsChecked;
            Item.EMVSInfo = Line->EMVSInfo;
        }
    Change([this] {
        SaveItemChecks();
        SaveEMVSInfo();
    });
}

void TDelivery::SaveEMVSInfo()
{
    for (TDeliveryItem& Item : Items)
        if (Item.EMVSInfo.ItemsCount() > 0)
            Item.EMVSInfo.SaveToDB(Item.ID);
}

void TDelivery::UpdatePaymentData()
{
    if (!IsModified())
        return;
    ChangeDatabase({}, [this] { Table().Store(*this); });
    SetModified(false);
}

void TDelivery::ReleaseNotForSaleItems(int UserID, const QString& Remark)
{
    Change([&] {
        ExecSQL(R"(UPDATE DELIVERY_ITEM
                   SET IS_NOT_FOR_SALE = 'F'
                   WHERE DELIVERY_ID = :ID AND IS_NOT_FOR_SALE = 'T')",
                {{"ID", ID()}});
        NoteRelease(UserID, Remark);
        for (TDeliveryItem& Item : Items)
            Item.IS_NOT_FOR_SALE = false;
    });
}

void TDelivery::NoteRelease(int UserID, const QString& Remark) const
{
    if (!RecordExistsByKey("DELIVERY_AUTHORIZATION", "ID", ID()))
        ExecSQL("INSERT INTO DELIVERY_AUTHORIZATION (ID, USER_ID, REMARK) VALUES (:ID, :USER_ID, :REMARK)",
                {{"ID", ID()}, {"USER_ID", UserID}, {"REMARK", Remark.isEmpty() ? QVariant() : Remark}});
}
