#include "Src/partners/agency/ProductList.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/partners/agency/AgencyMessages.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/AgencySettings.h"
#include "Src/partners/agency/IALReportForm.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"

#include <QSet>

#include <span>

namespace {

enum class EPlsKind { Text, Moment, Number, Price, Flag };

struct TPlsColumn {
    const char *Name, *Attribute;
    EPlsKind Kind = EPlsKind::Text;
    int Length = 0;
};

const TPlsColumn PlsColumns[] = {
    {"DRUG_ID", "drug_id", EPlsKind::Text, 20},
    {"NHIF_CODE", "nhif_code", EPlsKind::Text, 10},
    {"NSCRLP_CODE", "nscrlp_code", EPlsKind::Text, 20},
    {"NSCRLP_DRUG_ID", "nscrlp_drug_id", EPlsKind::Text, 20},
    {"ATC_CODE", "atc_code", EPlsKind::Text, 100},
    {"INN", "inn", EPlsKind::Text, 200},
    {"DRUG_TRADE_NAME", "drug_trade_name", EPlsKind::Text, 200},
    {"FORMA", "forma", EPlsKind::Text, 100},
    {"ACTIVE_SUBSTANCE", "active_substance", EPlsKind::Text, 100},
    {"ACTIVE_SUBSTANCE_MEASUREMENT", "active_substance_measurement", EPlsKind::Text, 100},
    {"NUMBER_IN_PACKAGE", "number_in_package", EPlsKind::Text, 100},
    {"VALID_FROM", "valid_from", EPlsKind::Moment},
    {"VALID_TO", "valid_to", EPlsKind::Moment},
    {"OWNERS_OWNER_ID", "owners_owner_id", EPlsKind::Number},
    {"IS_ACTIVE", "is_active", EPlsKind::Flag},
    {"PRODUCER_NAME", "producer", EPlsKind::Text, 200},
    {"PLS_PUBLISH_DATE", "pls_publish_date", EPlsKind::Moment},
    {"BG_DRUG_TRADE_NAME", "bg_drug_trade_name", EPlsKind::Text, 200},
    {"BG_FORMA", "bg_forma", EPlsKind::Text, 100},
    {"MERCHANT_FINAL_PRICE", "merchant_final_price", EPlsKind::Price},
    {"RETAILER_FINAL_PRICE", "retailer_final_price", EPlsKind::Price},
    {"PRODUCT_CODE", "product_code", EPlsKind::Text, 50}};

// A value of the list; null when it can't be read, as the agency writes words where a product has no price.
QVariant ReadPlsValue(const TPlsColumn& Column, const QString& Text)
{
    const bool IsNone = Text.isEmpty() || Text.compare("null", Qt::CaseInsensitive) == 0;
    if (Column.Kind == EPlsKind::Flag) // the agency writes Y and N, or T and F
        return !IsNone && QString("YT1").contains(Text.front().toUpper());
    if (IsNone)
        return {};
    const auto Value = [](const auto& Number) { return Number ? QVariant(*Number) : QVariant(); };
    if (Column.Kind == EPlsKind::Price)
        return Value(OrNone(NumberIn, Text));
    if (Column.Kind == EPlsKind::Number)
        return Value(OrNone(WholeIn, Text));
    if (Column.Kind == EPlsKind::Moment) {
        const QDateTime Moment = ReadAgencyTime(Text);
        return Moment.isValid() ? QVariant(Moment) : QVariant();
    }
    return Text.left(Column.Length);
}

// The stored products, by the codes under which a product is found again.
class TPlsRows {
public:
    TPlsRows()
    {
        for (const TPlsColumn& Column : PlsColumns)
            FColumnOf.insert(Column.Attribute, int(&Column - PlsColumns));
        ForEachRow(DM->MainTransaction, "SELECT ID, DRUG_ID, NSCRLP_CODE, IS_ACTIVE FROM SESPA_PLS", {},
                   [&](const TStatement& Row) {
                       const int ID = Row.Value(0).toInt();
                       FByDrugID.insert(Row.Value(1).toString(), ID);
                       FByNSCRLPCode.insert(Row.Value(2).toString(), ID);
                       if (IsTrue(Row.Value(3).toString()))
                           FGone << ID;
                   });
        FByDrugID.remove("");
        FByNSCRLPCode.remove("");
    }

    void StoreSespaPLSArticle(const TXMLNode& Product)
    {
        QVariantList Values;
        for (const TPlsColumn& Column : PlsColumns)
            Values << ReadPlsValue(Column, {});
        for (const TXMLAttribute& Attribute : Product.Attributes())
            if (const auto Column = FColumnOf.constFind(Attribute.Name); Column != FColumnOf.constEnd())
                Values[*Column] = ReadPlsValue(PlsColumns[*Column], Attribute.Value.trimmed());
        const QString DrugID = Values[0].toString(), NSCRLPCode = Values[2].toString();
        int ID = DrugID.isEmpty() ? FByNSCRLPCode.value(NSCRLPCode) : FByDrugID.value(DrugID);
        const bool IsNew = ID == 0;
        if (IsNew)
            ID = NextID("SESPA_PLS_ID");
        TStatement& Store = IsNew ? FInsert : FUpdate;
        for (qsizetype At = 0; At < Values.size(); ++At)
            Store.Bind(PlsColumns[At].Name, Values[At]);
        Store.Bind("ID", ID);
        Store.Execute();
        FGone.remove(ID);
        if (!DrugID.isEmpty())
            FByDrugID.insert(DrugID, ID);
        if (!NSCRLPCode.isEmpty())
            FByNSCRLPCode.insert(NSCRLPCode, ID);
    }

    // Marks products that the new list lacks. They stay, since links and earlier reports name them.
    void SetOthersInactive() const
    {
        for (const int ID : FGone)
            ExecSQL("UPDATE SESPA_PLS SET IS_ACTIVE = 'F' WHERE ID = :ID", {{"ID", ID}});
    }

private:
    static QString Listed(const QString& Pattern, size_t From = 0)
    {
        QStringList Columns;
        for (const TPlsColumn& Column : std::span(PlsColumns).subspan(From))
            Columns << QString(Pattern).replace('?', Column.Name);
        return Columns.join(", ");
    }

    TStatement FInsert{
        DM->MainTransaction,
        QString("INSERT INTO SESPA_PLS (ID, %1) VALUES (:ID, %2)").arg(Listed("?"), Listed(":?"))};
    // Keeps the old DRUG_ID where a list names a product by
    // its other code only: the articles' links depend on it.
    TStatement FUpdate{DM->MainTransaction, "UPDATE SESPA_PLS SET DRUG_ID = COALESCE(:DRUG_ID, DRUG_ID), " +
                                                Listed("? = :?", 1) + " WHERE ID = :ID"};
    QHash<QString, int> FColumnOf; // by the agency's name
    QHash<QString, int> FByDrugID, FByNSCRLPCode;
    QSet<int> FGone;
};

TXMLDocument DownloadSespaPLS()
{
    const TProgressMessage Progress("Получаване на данни за номенклатура ...");
    return GetIALArticlesList(NewSespaFilterDocument());
}

int CountMadeLinks(const QString& Message, const QString& Procedure)
{
    const TProgressMessage Progress(Message);
    int Made = 0;
    ChangeDatabase({lkAgencyReport}, [&] { // two workstations at once would find the same links
        Made = GetQueryValue("SELECT ARES FROM " + Procedure).toInt();
    });
    return Made;
}

} // namespace

void ImportSespaPLS()
{
    const TXMLDocument Reply = DownloadSespaPLS();
    if (!Reply.Root())
        throw EError("Грешка при получаването на данни за номенклатура!");
    const TXMLNode* List = XMLFindChildNode("ial_articles", Reply.Root());
    if (!List || List->ChildNodes().empty())
        throw EError("Невалидни данни за номенклатура!");
    StoreSespaPLS(*List);
}

void StoreSespaPLS(const TXMLNode& List)
{
    ChangeDatabase("Обработка на данни ...", {lkAgencyReport}, [&](const TProgress& Progress) {
        TPlsRows Rows;
        qint64 Done = 0;
        for (const TXMLNode& Product : List.ChildNodes()) {
            Progress(++Done, qint64(List.ChildNodes().size()));
            Rows.StoreSespaPLSArticle(Product);
        }
        Rows.SetOthersInactive();
    });
    SetSespaSettingDate("IALArticlesLastUpdateDate", QDateTime::currentDateTime());
}

// Does nothing with a short list, which is no reason to forget what somebody has linked.
int RemoveInactiveSespaLinks()
{
    if (GetQueryValue("SELECT COUNT(*) FROM SESPA_PLS").toInt() < 1000)
        return 0;
    int Removed = 0;
    ChangeDatabase({}, [&] {
        Removed = int(ExecSQL(
            R"(DELETE FROM SESPA_CODE C
               WHERE NOT EXISTS (SELECT 1 FROM SESPA_PLS WHERE DRUG_ID = C.SESPA_PLS_DRUG_ID AND IS_ACTIVE = 'T'))"));
    });
    return Removed;
}

void RegisterSespaArticleLink(int ArticleID, const QString& DrugID)
{
    ChangeDatabase({}, [&] {
        ExecSQL("EXECUTE PROCEDURE SP_SPR_SESPA_REG_LINK (:ARTICLE_ID, :SESPA_PLS_DRUG_ID)",
                {{"ARTICLE_ID", ArticleID}, {"SESPA_PLS_DRUG_ID", DrugID.left(20)}});
    });
}

void DeleteSespaArticleLinks(int ArticleID)
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM SESPA_CODE WHERE ARTICLE_ID = :ID", {{"ID", ArticleID}});
    });
}

int AutoLinkSespaNZOKArticles(bool WithVeterans)
{
    return CountMadeLinks("Автоматично свързване на стоки ...",
                          QString("SP_SESPA_FIX_NZOK_LINKS('%1')").arg(WithVeterans ? 'T' : 'F'));
}

int AutoLinkSespaBarcodes()
{
    return CountMadeLinks("Автоматично свързване на стоки (баркод)...", "SP_SESPA_FIX_BARCODE_LINKS");
}

QString TSespaLinksStatus::Percent() const
{
    return Total() == 0 ? QString() : QString(" ( %1% )").arg(Linked * 100 / Total());
}

TSespaLinksStatus GetSespaLinksStatus(TSespaProducts Which)
{
    const QVariantList Counts =
        GetQueryValue("SELECT LINKED_COUNT, NOT_LINKED_COUNT FROM SP_SPR_SESPA_LINKS_STATUS_INFO(:WHICH)",
                      {{"WHICH", int(Which)}})
            .toList();
    return {Counts.value(0).toInt(), Counts.value(1).toInt()};
}

bool SespaPLSUpdateDue()
{
    const int Days = ReadSespaNumber(SespaMaxAutoNomUpdateDays);
    const QDateTime Last = GetSespaSettingDate("IALArticlesLastUpdateDate", {});
    return Days > 0 && (!Last.isValid() || qAbs(Last.secsTo(N18Now())) / (24 * 60 * 60) >= Days);
}

bool EnsureSespaNomenclature()
{
    if (QueryHasRows("SELECT FIRST 1 1 FROM SESPA_CODE") && QueryHasRows("SELECT FIRST 1 1 FROM SESPA_PLS"))
        return true;
    if (Confirm("Не са открити данни за номенклатура ПЛС на СЕСПА (ИАЛ)!\r\n"
                "Желаете ли да приложите актуализация?")) {
        PLSUpdateRequested = true;
        ShowIALReportForm(GetSespaDuePeriod());
    }
    return false;
}
