#include "Src/deliveries/central-data/MasterData.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/central-data/CentralDelivery.h"
#include "Src/nomenclatures/groups/ArticleGroup.h"
#include "Src/nomenclatures/suppliers/Producer.h"

namespace {

struct TMasterTable {
    const char* Staged; // the table of the package's records, which queries call I
    const char* Key;    // the column with the other pharmacy's number of a record
    const char* Table;  // the table of our records, which queries call T
    int TSourceArticle::*Of;
    const char* Checking;
    const char* NoneStaged; // the message when the package has no such records; null when that is no fault
    const char* AlsoSame = "";
};

const TMasterTable& TableOf(EMasterData Which)
{
    static const TMasterTable Tables[] = {
        {"IMPORT_SHELF", "IMP_SHELF_ID", "SHELF", &TSourceArticle::ShelfID, "Проверка на рафтове...", nullptr,
         " AND UPPER(COALESCE(T.DESCRIPTION, '')) = UPPER(COALESCE(I.DESCRIPTION, ''))"},
        {"IMPORT_ARTICLE_GROUP", "IMP_ARTICLE_GROUP_ID", "ARTICLE_GROUP", &TSourceArticle::GroupID,
         "Проверка на групи...", "Няма данни за групи стоки в текущия импорт!"},
        {"IMPORT_PRODUCER", "IMP_PRODUCER_ID", "PRODUCER", &TSourceArticle::ProducerID,
         "Проверка на производители...", "Няма данни за производители в текущия импорт!"}};
    return Tables[int(Which)];
}

QString Same(const TMasterTable& Of)
{
    return QString("UPPER(T.NAME) = UPPER(I.NAME)") + Of.AlsoSame;
}

void AddMissingShelf(int ImportDataID, int SourceID)
{
    ExecSQL(QString(R"(INSERT INTO SHELF (ID, NAME, DESCRIPTION)
                       SELECT FIRST 1 NEXT VALUE FOR SHELF_ID, I.NAME, I.DESCRIPTION
                       FROM IMPORT_SHELF I
                       WHERE I.IMPORT_DATA_ID = :IMPORT AND I.IMP_SHELF_ID = :SOURCE AND I.NAME <> ''
                         AND NOT EXISTS (SELECT 1 FROM SHELF T WHERE %1))")
                .arg(Same(TableOf(EMasterData::Shelf))),
            {{"IMPORT", ImportDataID}, {"SOURCE", SourceID}});
}

// Finds our record for one of the package; 0 when we have none.
int FindOurs(EMasterData Which, int ImportDataID, int SourceID)
{
    const TMasterTable& Of = TableOf(Which);
    if (Which == EMasterData::Shelf)
        AddMissingShelf(ImportDataID, SourceID);
    return GetQueryValue(QString(R"(SELECT MIN(T.ID) FROM %1 I JOIN %2 T ON %3
                                    WHERE I.IMPORT_DATA_ID = :IMPORT AND I.%4 = :SOURCE)")
                             .arg(Of.Staged, Of.Table, Same(Of), Of.Key),
                         {{"IMPORT", ImportDataID}, {"SOURCE", SourceID}})
        .toInt();
}

void PutOnShelf(const TCentralDelivery& Delivery, int ArticleID, int ShelfID, bool MoveStock)
{
    const TParams Place{{"SHELF", ShelfID}, {"ID", ArticleID}};
    ExecSQL(Delivery.IsNZOK() ? "UPDATE ARTICLE_NZOK SET NZOK_SHELF_ID = :SHELF WHERE ID = :ID"
                              : "UPDATE ARTICLE SET SHELF_ID = :SHELF WHERE ID = :ID",
            Place);
    if (MoveStock)
        ExecSQL(R"(UPDATE DELIVERY_ITEM
                   SET SHELF_ID = :SHELF
                   WHERE ARTICLEID = :ID AND DELIVERY_ID IN (SELECT ID FROM DELIVERY WHERE DEL_TYPE_ID = :TYPE))",
                Place + TParams{{"TYPE", Delivery.DEL_TYPE_ID()}});
}

void ChangeArticle(EMasterData Which, int ArticleID, int OursID)
{
    TArticle Article;
    Article.Load(ArticleID);
    const bool IsGroup = Which == EMasterData::ArticleGroup;
    if ((IsGroup ? Article.GROUP_ID() : Article.PRODUCER_ID()) == OursID)
        return;
    IsGroup ? Article.SetGROUP_ID(OursID) : Article.SetPRODUCER_ID(OursID);
    Article.Save(false);
}

void AddGroup(TDataSet& Row)
{
    TArticleGroup Group;
    for (const char* Property : {"NAME", "MAX_OVERRATE", "DEFAULT_DISCOUNT", "TICKET_GROUP",
                                 "DEFAULT_NZOK_DISCOUNT", "CUSTOM_CARDS_DISCOUNT"})
        if (const QVariant Value = Row[Property].Value(); !Value.isNull())
            Group.setProperty(Property, Value);
    Group.Save(false);
}

void AddProducer(TDataSet& Row)
{
    const std::pair<const char*, const char*> Properties[] = {
        {"ProdName", "NAME"},
        {"Address", "ADDRESS"},
        {"Tel", "TEL"},
        {"TaxNo", "TAX_NO"},
        {"Bulstat", "BULSTAT"},
        {"BankName", "BANK_NAME"},
        {"BankAccount", "BANK_ACCOUNT"},
        {"BankCode", "BANK_CODE"},
        {"IbanBankCode", "IBAN_BANK_CODE"},
        {"IbanVatAccount", "IBAN_VAT_ACCOUNT"},
        {"IbanBankAccount", "IBAN_BANK_ACCOUNT"},
        {"VatID", "VAT_ID"},
        {"Email", "EMAIL"},
    };
    TProducer Producer;
    for (const auto& [Property, Column] : Properties)
        Producer.setProperty(Property, Row[Column].AsString().trimmed().left(Producer.TextLength(Property)));
    Producer.SetisActive(IsTrue(Row["IS_ACTIVE"].AsString()));
    Producer.Save(false);
}

} // namespace

void FixMasterData(EMasterData Which, TCentralDelivery& Delivery, bool MoveStock)
{
    const TMasterTable& Of = TableOf(Which);
    if (Of.NoneStaged && !RecordExistsByKey(Of.Staged, "IMPORT_DATA_ID", Delivery.ImportDataID))
        throw EError(Of.NoneStaged);
    TDVExecWaitForm Wait(Of.Checking);
    Wait.Show();
    QHash<int, int> Ours; // our records by the other pharmacy's numbers
    QSet<int> Done;       // articles that are done
    ChangeDatabase({lkStock, lkArticles}, [&] {
        for (int Count = 0; const TADeliveryItem& Line : Delivery.Lines) {
            Wait.SetProgress(Count++, Delivery.Lines.Count());
            const int SourceID = (*Line.Source).*Of.Of;
            if (!Ours.contains(SourceID))
                Ours[SourceID] = FindOurs(Which, Delivery.ImportDataID, SourceID);
            if (!Line.Article || Ours[SourceID] == 0 || Done.contains(Line.ARTICLE_ID))
                continue;
            Done += Line.ARTICLE_ID;
            if (Which == EMasterData::Shelf)
                PutOnShelf(Delivery, Line.ARTICLE_ID, Ours[SourceID], MoveStock);
            else
                ChangeArticle(Which, Line.ARTICLE_ID, Ours[SourceID]);
        }
    });
    for (TADeliveryItem& Line : Delivery.Lines)
        if (const int ShelfID = Ours.value(Line.Source->ShelfID);
            Which == EMasterData::Shelf && ShelfID > 0 && Line.Article)
            Line.SHELF_ID = ShelfID;
}

int AddMissingMasterData(EMasterData Which, int ImportDataID)
{
    const TMasterTable& Of = TableOf(Which);
    const auto Missing = OpenQuery(QString(R"(SELECT I.* FROM %1 I
                                              WHERE I.IMPORT_DATA_ID = :IMPORT AND I.NAME <> ''
                                                AND NOT EXISTS (SELECT 1 FROM %2 T WHERE %3)
                                              ORDER BY I.ID)")
                                       .arg(Of.Staged, Of.Table, Same(Of)),
                                   {{"IMPORT", ImportDataID}});
    QSet<QString> Added;
    for (; !Missing->IsEof(); Missing->Next()) {
        const QString Name = (*Missing)["NAME"].AsString().toUpper();
        if (Added.contains(Name))
            continue;
        Which == EMasterData::ArticleGroup ? AddGroup(*Missing) : AddProducer(*Missing);
        Added += Name;
    }
    return int(Added.size());
}
