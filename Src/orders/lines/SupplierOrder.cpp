#include "Src/orders/lines/SupplierOrder.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"

namespace {

QString DayText(const QDateTime& Moment)
{
    return Moment.toString("dd.MM.yyyy");
}

QDateTime ReadDay(const QString& Text)
{
    const QDate Day = QDate::fromString(Text, "dd.MM.yyyy");
    return Day.isValid() ? Day.startOfDay() : Today().From;
}

QString FlagText(bool Is)
{
    return Is ? "T" : "F";
}

// Reads the sizes of packs anew. When one has changed, the stored quantities have changed with it.
void RenewPackSizes(TOrderLines& Lines)
{
    QList<int> Articles;
    for (const TOrderLine& Line : Lines)
        if (Line.Article.ID > 0)
            Articles += Line.Article.ID;
    QHash<int, int> Sizes;
    for (const QString& Items : ListItems(Articles))
        ForEachRow(DM->MainTransaction,
                   R"(SELECT M.ARTICLE_ID, M.FACTOR
                      FROM SP_LISTED(:ITEMS) I
                      LEFT JOIN MEASURE M ON M.ARTICLE_ID = CAST(I.ITEM AS INTEGER) AND M.IS_ATOMIC = 'T'
                      WHERE M.ARTICLE_ID IS NOT NULL)",
                   {{"ITEMS", Items}}, [&](const TStatement& Row) {
                       Sizes.insert(Row.Value("ARTICLE_ID").toInt(), Row.Value("FACTOR").toInt());
                   });
    for (TOrderLine& Line : Lines)
        if (Line.Article.ID > 0)
            Line.Article.UnitsInPack = std::max(Sizes.value(Line.Article.ID), 1);
}

} // namespace

QString TSupplierOrder::NewSignature()
{
    return QDateTime::currentDateTime().toString("ddMMyyyyHHmmsszzz");
}

QString TSupplierOrder::ParamsText() const
{
    const TOrderPeriod Best = Params.BestPrices.value_or(Today());
    return QStringList{
        FlagText(Params.BestPrices.has_value()),
        DayText(Best.From),
        DayText(Best.To),
        QString::number(Params.Demand),
        "0",
        QString::number(Params.Groups.size() == 1 ? Params.Groups[0] : TArticleConditions::AllGroups),
        FlagText(Params.WithDeliveriesOnly),
        QString::number(Params.SupplierID),
        DayText(Params.Period.From),
        DayText(Params.Period.To),
        FlagText(Params.WithInactive),
        Signature}
        .join('|');
}

void TSupplierOrder::SetParamsText(const QString& Text)
{
    const QStringList Fields = Text.split('|');
    const auto Read = [&](int At, const auto& Take) {
        if (At < Fields.size() && !Text.isEmpty())
            Take(Fields[At]);
    };
    TOrderPeriod Best = Today();
    Read(1, [&](const QString& Day) { Best.From = ReadDay(Day); });
    Read(2, [&](const QString& Day) { Best.To = ReadDay(Day); });
    Read(0, [&](const QString& Is) { Params.BestPrices = IsTrue(Is) ? std::optional(Best) : std::nullopt; });
    Read(3, [&](const QString& Number) {
        Params.Demand = static_cast<EDemand>(qBound<int>(edByHand, Number.toInt(), edRefusals));
    });
    Read(5, [&](const QString& ID) {
        Params.Groups = ID.toInt() == TArticleConditions::AllGroups ? QList<int>() : QList<int>{ID.toInt()};
    });
    Read(6, [&](const QString& Is) { Params.WithDeliveriesOnly = IsTrue(Is); });
    Read(7, [&](const QString& ID) { Params.SupplierID = ID.toInt(); });
    Read(8, [&](const QString& Day) { Params.Period.From = ReadDay(Day); });
    Read(9, [&](const QString& Day) { Params.Period.To = ReadDay(Day); });
    Read(10, [&](const QString& Is) { Params.WithInactive = IsTrue(Is); });
    Read(11, [&](const QString& Stamp) { Signature = Stamp; });
}

// Loads an order. Its lines have the stock of the day when they were stored.
void TSupplierOrder::Load(int No)
{
    const auto Header =
        OpenQuery("SELECT ID, SUPPLIER_ID, ORDER_TYPE_ID, PARAMS FROM DELIVERY_ORDER WHERE DOCUMENT_NO = :NO",
                  {{"NO", No}});
    if (Header->IsEmpty())
        throw EError(QString("Няма заявка с номер %1. Може би е изтрита.").arg(No));
    ID = (*Header)["ID"].AsInteger();
    DocumentNo = No;
    SetParamsText((*Header)["PARAMS"].AsString());
    Params.SupplierID = (*Header)["SUPPLIER_ID"].AsInteger();
    Params.Store = (*Header)["ORDER_TYPE_ID"].AsInteger() == StoreID(dkNZOK) ? dkNZOK : dkFreeSale;

    Lines.Clear();
    FStored.clear();
    FSeen.Forget();
    FSeen.See({"DELIVERY_ORDER_ITEM", "DELIVERY_ORDER_ID", {"QUANTITY_ORDERED"}}, ID);
    ForEachRow(
        DM->MainTransaction,
        R"(SELECT O.*, I.ID, I.QUANTITY_EXIST, I.QUANTITY_ORDERED, I.BUY_PRICE_STAT BUY_PRICE, 0 QUANTITY_SOLD,
                  '' SUPPLIER_NAME
           FROM DELIVERY_ORDER_ITEM I
           LEFT JOIN ORDERED_ARTICLE O ON O.STORE = :STORE AND O.ARTICLE_ID = I.ARTICLE_ID
           WHERE I.DELIVERY_ORDER_ID = :ID
           ORDER BY O.CYR_NAME, I.ID)",
        {{"ID", ID}, {"STORE", StoreID(Params.Store)}}, [&](const TStatement& Row) {
            TOrderLine& Line = Lines.Add();
            Line.Article = ReadArticle(Row);
            Line.Article.Left = Line.Article.FromUnits(Row.Value("QUANTITY_EXIST").toInt());
            Line.Ordered =
                static_cast<int>(std::ceil(Line.Article.FromUnits(Row.Value("QUANTITY_ORDERED").toInt())));
            Line.StoredID = Row.Value("ID").toInt();
            FStored.insert(Line.StoredID, Line.Ordered);
        });
    QList<int> Articles;
    for (const TOrderLine& Line : Lines)
        Articles += Line.Article.ID;
    for (const TOrderedArticle& Now : ReadArticles(Params, Articles)) {
        TOrderedArticle& Article = Lines.FindArticle(Now.ID)->Article;
        Article.Sold = Now.Sold;
        if (Now.BuyPrice == Article.BuyPrice) // else the price is of an earlier delivery
            Article.Supplier = Now.Supplier;
    }
}

void TSupplierOrder::Save()
{
    ChangeDatabase({lkOrders}, [&] {
        OnRollback([this, ID = ID, DocumentNo = DocumentNo, Stored = FStored] {
            this->ID = ID;
            this->DocumentNo = DocumentNo;
            FStored = Stored;
            for (TOrderLine& Line : Lines)
                if (!Stored.contains(Line.StoredID))
                    Line.StoredID = 0;
        });
        const bool IsThere =
            !IsNew() && QueryHasRows("SELECT 1 FROM DELIVERY_ORDER WHERE ID = :ID", {{"ID", ID}});
        if (!IsThere && Lines.Count() == 0)
            return;
        if (IsNew()) {
            ID = NextID("DELIVERY_ORDER_ID");
            DocumentNo = NextNumber("DELIVERY_ORDER");
            ExecSQL(R"(INSERT INTO DELIVERY_ORDER (ID, SUPPLIER_ID, ORDER_TYPE_ID, DOCUMENT_NO, PARAMS)
                       VALUES (:ID, :SUPPLIER, :STORE, :NO, :PARAMS))",
                    {{"ID", ID},
                     {"SUPPLIER", Params.SupplierID > 0 ? QVariant(Params.SupplierID) : QVariant()},
                     {"STORE", StoreID(Params.Store)},
                     {"NO", DocumentNo},
                     {"PARAMS", ParamsText()}});
        } else if (!IsThere)
            throw EOrderConflict(QString("Заявка No %1 е изтрита на друго работно място.").arg(DocumentNo));
        RenewPackSizes(Lines);
        TakeOverOthersWork();

        QHash<int, int> Gone = FStored;
        for (TOrderLine& Line : Lines) {
            Gone.remove(Line.StoredID);
            SaveLine(Line);
        }
        DeleteLines(Gone.keys());
        FSeen.SeeAgain();
    });
}

void TSupplierOrder::SaveLines(const QList<int>& LineIDs)
{
    ChangeDatabase({lkOrders}, [&] {
        OnRollback([this, ID = ID, Stored = FStored] {
            this->ID = ID;
            FStored = Stored;
        });
        for (const TRowChange& Change : FSeen.Changes())
            if (LineIDs.contains(Change.ID) && !Change.Is.isEmpty())
                throw Conflict();
        RenewPackSizes(Lines);
        QList<int> Gone = LineIDs;
        for (TOrderLine& Line : Lines)
            if (FStored.contains(Line.StoredID) && Gone.removeAll(Line.StoredID) > 0)
                SaveLine(Line);
        DeleteLines(Gone);
        FSeen.SeeAgain(LineIDs);
    });
}

void TSupplierOrder::DeleteLines(const QList<int>& LineIDs)
{
    for (const int LineID : LineIDs) {
        ExecSQL("DELETE FROM DELIVERY_ORDER_ITEM WHERE ID = :ID", {{"ID", LineID}});
        FStored.remove(LineID);
    }
    if (Lines.Count() == 0 && ExecSQL(R"(DELETE FROM DELIVERY_ORDER
                                         WHERE ID = :ID AND NOT EXISTS (
                                             SELECT 1 FROM DELIVERY_ORDER_ITEM WHERE DELIVERY_ORDER_ID = :ID))",
                                      {{"ID", ID}}) > 0)
        ID = 0;
}

EOrderConflict TSupplierOrder::Conflict() const
{
    return EOrderConflict(
        QString("Заявка No %1 е променена на друго работно място, в същите стоки.").arg(DocumentNo));
}

bool TSupplierOrder::IsChanged() const
{
    for (const TOrderLine& Line : Lines)
        if (FStored.value(Line.StoredID, -1) != Line.Wanted())
            return true;
    return Lines.Count() != FStored.size();
}

QStringList TSupplierOrder::Renew()
{
    if (!QueryHasRows("SELECT 1 FROM DELIVERY_ORDER WHERE ID = :ID", {{"ID", ID}})) {
        FStored.clear();
        for (TOrderLine& Line : Lines)
            Line.StoredID = 0;
        ID = 0;
        Signature = NewSignature();
        return {
            QString("Заявка No %1 е изтрита на друго работно място. Стоките остават тук като нова заявка.")
                .arg(std::exchange(DocumentNo, 0))};
    }
    TSupplierOrder Now;
    Now.Load(DocumentNo);
    QStringList Theirs;
    const auto Leave = [&](const TOrderLine& Line) {
        Theirs +=
            "Стоката \"" + Line.Name() + "\" е променена на друго работно място. Остава записаното там.";
    };
    TStored Gone = FStored;
    for (const TOrderLine& Line : Lines) {
        const bool IsNew = !FStored.contains(Line.StoredID);
        if (!IsNew && Gone.take(Line.StoredID) == Line.Wanted())
            continue;
        TOrderLine* There = Now.Lines.FindArticle(Line.Article.ID);
        if (IsNew && !There) {
            There = &Now.Lines.Add(std::make_unique<TOrderLine>(Line));
            There->StoredID = 0;
        } else if (!IsNew && There && There->StoredID == Line.StoredID &&
                   Now.FStored[Line.StoredID] == FStored[Line.StoredID]) {
            There->Ordered = Line.Ordered;
            There->FromStore = Line.FromStore;
        } else if (!There || There->Wanted() != Line.Wanted()) {
            Leave(Line);
        }
    }
    for (const auto& [LineID, Ordered] : Gone.asKeyValueRange())
        if (Now.FStored.value(LineID, -1) == Ordered)
            Now.Lines.Drop([ID = LineID](const TOrderLine& Line) { return Line.StoredID == ID; });
        else
            for (const TOrderLine& Line : Now.Lines)
                if (Line.StoredID == LineID)
                    Leave(Line);
    Lines.Clear();
    while (Now.Lines.Count() > 0)
        Lines.Add(Now.Lines.Take(0));
    ID = Now.ID;
    Params = Now.Params;
    Signature = Now.Signature;
    FStored = Now.FStored;
    FSeen = std::move(Now.FSeen);
    return Theirs;
}

void TSupplierOrder::TakeOverOthersWork()
{
    for (const TRowChange& Change : FSeen.Changes()) {
        if (!FStored.contains(Change.ID))
            continue;
        TOrderLine* Ours = nullptr;
        for (TOrderLine& Line : Lines)
            if (Line.StoredID == Change.ID)
                Ours = &Line;
        if (!Ours && Change.Is.isEmpty()) { // both have taken the line out
            FStored.remove(Change.ID);
            continue;
        }
        if (!Ours || Ours->Wanted() != FStored[Change.ID])
            throw Conflict();
        if (Change.Is.isEmpty()) {
            FStored.remove(Change.ID);
            Lines.Take(Lines.IndexOf(*Ours));
        } else {
            const int Units = Change.Is["QUANTITY_ORDERED"].toInt();
            Ours->Ordered = FStored[Change.ID] = static_cast<int>(std::ceil(Ours->Article.FromUnits(Units)));
        }
    }
}

// Stores a line whose quantity has changed. Others keep their units, which needn't be whole packs.
void TSupplierOrder::SaveLine(TOrderLine& Line)
{
    if (Line.Article.ID == 0 || FStored.value(Line.StoredID, -1) == Line.Wanted())
        return;
    const int Units = Line.Article.ToUnits(Line.Wanted());
    if (Line.StoredID > 0) {
        const qint64 Changed =
            ExecSQL("UPDATE DELIVERY_ORDER_ITEM SET QUANTITY_ORDERED = :ORDERED WHERE ID = :ID",
                    {{"ORDERED", Units}, {"ID", Line.StoredID}});
        if (Changed == 0)
            throw EOrderConflict("Стоката \"" + Line.Article.Name +
                                 "\" е изтрита от заявката на друго работно място.");
    } else {
        const int Theirs = GetQueryValue(R"(SELECT MAX(ID) FROM DELIVERY_ORDER_ITEM
                                            WHERE DELIVERY_ORDER_ID = :ORDER AND ARTICLE_ID = :ARTICLE)",
                                         {{"ORDER", ID}, {"ARTICLE", Line.Article.ID}})
                               .toInt();
        if (Theirs > 0 && !FStored.contains(Theirs))
            throw EOrderConflict("Стоката \"" + Line.Article.Name +
                                 "\" е добавена в заявката и на друго работно място.");
        RefuseReplacedArticle(Line.Article.ID);
        Line.StoredID = NextID("DELIVERY_ORDER_ITEM_ID");
        ExecSQL(R"(INSERT INTO DELIVERY_ORDER_ITEM (
                       ID, DELIVERY_ORDER_ID, ARTICLE_ID, QUANTITY_EXIST, QUANTITY_ORDERED, BUY_PRICE_STAT)
                   VALUES (:ID, :ORDER, :ARTICLE, :EXIST, :ORDERED, :PRICE))",
                {{"ID", Line.StoredID},
                 {"ORDER", ID},
                 {"ARTICLE", Line.Article.ID},
                 {"EXIST", Line.Article.ToUnits(Line.Article.Left)},
                 {"ORDERED", Units},
                 {"PRICE", Line.BuyPrice()}});
    }
    FStored[Line.StoredID] = Line.Wanted();
}

int StoreSupplierOrder(const TOrderLines& Lines, int SupplierID, TDeliveryKind Store)
{
    TSupplierOrder Order;
    Order.Params.Store = Store;
    Order.Params.SupplierID = SupplierID;
    for (const TOrderLine& Line : Lines) {
        TOrderLine& Kept = Order.Lines.Add();
        Kept.Article = Line.Article;
        Kept.Article.BuyPrice = Line.BuyPrice();
        Kept.Ordered = Line.Ordered;
    }
    Order.Save();
    return Order.DocumentNo;
}

bool IsOrderStored(const QString& Signature)
{
    return QueryHasRows("SELECT 1 FROM DELIVERY_ORDER WHERE PARAMS LIKE :ENDING",
                        {{"ENDING", "%|" + Signature}});
}
