#include "Src/partners/older-card/OlderProducts.h"

#include "Library/exchange/DatasetXML.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/partners/older-card/OlderServer.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

namespace {

enum class EColumn { Text, Number, Date };

struct TOlderList {
    QString Name, Table;
    struct TColumn {
        QString Field, Name;
        EColumn Kind = EColumn::Text;
        int Length = 20;
    };
    std::vector<TColumn> Columns;
};

const std::vector<TOlderList>& OlderLists()
{
    using enum EColumn;
    static const std::vector<TOlderList> Lists{
        {"Nom",
         "PFIZER_NOM",
         {{"ProductCode", "PRODUCT_CODE"},
          {"ProductDescription", "PRODUCT_DESCRIPTION", Text, 200},
          {"Discount", "DISCOUNT", Number},
          {"DiscountNHIF", "DISCOUNT_NZOK", Number},
          {"StartCardsRange", "START_CARD_RANGE"},
          {"EndCardsRange", "END_CARD_RANGE"},
          {"StartDate", "START_DATE", Date},
          {"EndDate", "END_DATE", Date}}},
        {"Blocked",
         "PFIZER_BLOCKED",
         {{"CardNumber", "CARD_NUMBER"},
          {"StartDeactivationDate", "START_DEACTIVATION_DATE", Date},
          {"EndDeactivationDate", "END_DEACTIVATION_DATE", Date}}},
        {"QuantityLimits",
         "PFIZER_LIMIT",
         {{"ProductCode", "PRODUCT_CODE"},
          {"PackQuantity", "MAX_PACK_QUANTITY", Number},
          {"PackQuantity", "PACK_QUANTITY_LEFT", Number}}},
    };
    return Lists;
}

QVariant ValueOf(const TOlderList::TColumn& Column, QStringView Row)
{
    const QString Text = GetXMLTagText(Row, Column.Field).trimmed();
    switch (Column.Kind) {
    case EColumn::Number:
        return NumberIn(Text).value_or(0);
    case EColumn::Date:
        return Text.isEmpty() ? QDate() : StrToDateDMY(Text.left(10));
    default:
        return Text.left(Column.Length);
    }
}

void ReplaceList(const TOlderList& List, const QString& Rows)
{
    QStringList Names, Values;
    for (const auto& Column : List.Columns) {
        Names += Column.Name;
        Values += ":" + Column.Name;
    }
    ExecSQL("DELETE FROM " + List.Table);
    ForEachXMLElement(Rows, "ROW", [&](QStringView Row) {
        TParams Params;
        for (const auto& Column : List.Columns)
            Params.append({Column.Name, ValueOf(Column, Row)});
        ExecSQL(
            QString("INSERT INTO %1 (%2) VALUES (%3)").arg(List.Table, Names.join(", "), Values.join(", ")),
            Params);
    });
}

void SendReport(const TOlderProgrammeServer& Server, const TOlderProgrammeServer::TPeriod& Period)
{
    const auto Sold = OpenQuery(R"(
        SELECT S.ID SALEID, I.ID SALEITEMID, S.DOCUMENT_NO DOCUMENTNO, S.SALE_DATE TRANSACTIONDATE,
               S.SALE_TYPE_ID SALETYPE, C.CARD_NUMBER CARDNUMBER, 1 SHIFTNUMBER, P.PRODUCT_CODE PRODUCTCODE,
               CAST(R.PACKS AS NUMERIC(15, 2)) QUANTITY,
               CAST(I.UNIT_SALE_PRICE * R.PACKS - P.DISCOUNT_SUM AS NUMERIC(15, 2)) AMOUNT,
               P.DISCOUNT DISCOUNTPERCENT, P.DISCOUNT_SUM DISCOUNT, I.UNIT_SALE_PRICE SKUPRICE,
               B.PARCEL_NO PARCELNO, U.NAME SUPPLIERNAME, U.TAX_NO SUPPLIERTAXNO, U.BULSTAT SUPPLIERBULSTAT,
               I.VAT SALEITEMVAT
        FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL, FALSE, NULL, FALSE) R
        INNER JOIN SALE_ITEM I ON I.ID = R.SALE_ITEM_ID
        INNER JOIN SALE S ON S.ID = I.SALE_ID
        INNER JOIN PFIZER_SALE C ON C.ID = S.ID
        INNER JOIN PFIZER_SALE_ITEM P ON P.ID = I.ID
        INNER JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
        INNER JOIN PARCEL B ON B.ID = L.PARCEL_ID
        INNER JOIN SUPPLIER U ON U.ID = (SELECT SUPPLIER_ID FROM LOT WHERE ID = FN_FIRST_LOT(L.ID))
        WHERE R.SALE_COR_ID IS NULL)",
                                {{"SINCE", Period.Start}, {"UNTIL", Period.End}});
    WriteEnvVar("PfizerLastReportDate", Server.SendReport(Period, DatasetToXMLText(*Sold)));
}

void RenewLists()
{
    TServiceWait Wait("Обновяване на номенклатурата на \"Pfizer\"...");
    const TOlderProgrammeServer Server(Wait);
    Server.Login();
    if (const auto Period = Server.DueReport())
        SendReport(Server, *Period);
    QStringList Rows;
    for (const TOlderList& List : OlderLists())
        Rows += Server.Download(List.Name);
    if (CountXMLTags(Rows.first(), "ROW") == 0)
        throw EError("Сървърът не върна стоки. Номенклатурата остава каквато е.");
    ChangeDatabase({lkPfizerList}, [&] {
        for (int Index = 0; Index < Rows.size(); ++Index)
            ReplaceList(OlderLists()[Index], Rows[Index]);
    });
    Server.ConfirmUpdate(N18Now());
    WriteEnvVar("PfizerLastNomUpdateDate", N18Date());
}

} // namespace

static void WarnOfUnlinkedProducts(bool IsInWindow)
{
    const int Count =
        GetQueryValue("SELECT COUNT(*) FROM SP_VIEW_PFIZER_NOM WHERE AARTICLE_ID IS NULL").toInt();
    if (Count == 0)
        return;
    QString Text =
        Count == 1 ? "Съществува 1 стока на Pfizer" : Format("Съществуват %d стоки на Pfizer", {Count});
    Text += " без връзка към аптечната номенклатура!";
    if (!IsInWindow)
        Text += QString("\r\nМожете да укажете %1 от меню Настройки->Номенклатури->Стоки (Pfizer).")
                    .arg(Count == 1 ? "връзката" : "връзките");
    ShowWarning(Text);
}

void UpdateOlderProducts(bool IsInWindow)
{
    std::optional<TLastingLock> Turn; // the newer programme has the same lock
    try {
        Turn.emplace(lkPfizerList);
    } catch (const ELocked&) {
        if (!IsInWindow)
            return;
        throw EError("В момента се извършва актуализация на продуктите на \"Pfizer\" от друг компютър!\r\n"
                     "Моля, опитайте по-късно!");
    }
    ShowInfo("Ще бъде извършено обновяване на номенклатурата на \"Pfizer\"!");
    RenewLists();
    Turn.reset();
    WarnOfUnlinkedProducts(IsInWindow);
}

void ReportOlderDiscounts(const QDateTime& Start, const QDateTime& End)
{
    TServiceWait Wait("Изпращане на данни...");
    SendReport(TOlderProgrammeServer(Wait), {Start, End});
}

Currency OlderDiscounts(QDate First, QDate Last)
{
    return GetQueryValue(R"(SELECT SUM(I.DISCOUNT_SUM)
                            FROM PFIZER_SALE P
                            INNER JOIN SALE S ON S.ID = P.ID
                            INNER JOIN PFIZER_SALE_ITEM I ON I.SALE_ID = P.ID
                            WHERE S.SALE_DATE >= :FIRST AND S.SALE_DATE < :AFTER)",
                         {{"FIRST", First}, {"AFTER", Last.addDays(1)}})
        .value<Currency>();
}

static void TakeFromOthers(const QString& Code, int ArticleID)
{
    const auto Others =
        OpenQuery("SELECT ID FROM ARTICLE WHERE ID <> :ID AND (BARCODE1 = :CODE OR BARCODE2 = :CODE)",
                  {{"ID", ArticleID}, {"CODE", Code}});
    for (; !Others->IsEof(); Others->Next()) {
        TArticle Other;
        Other.Load((*Others)["ID"].AsInteger());
        if (Other.BARCODE1() == Code)
            Other.SetBARCODE1({});
        else if (Other.BARCODE2() == Code)
            Other.SetBARCODE2({});
        else if (IsVirelanMode()) // the central server would refuse this
            throw EError("Съществува друга позиция с продуктовия код, указан като баркод1 или баркод2!");
        else
            continue;
        Other.Save();
    }
}

bool LinkOlderProduct(const QString& Code, int ArticleID)
{
    TArticle Article;
    Article.Load(ArticleID);
    if (Article.BARCODE1() == Code || Article.BARCODE2() == Code)
        return true;
    const bool IsFull = !Article.BARCODE1().isEmpty() && !Article.BARCODE2().isEmpty();
    if (IsFull && !Confirm("Указаната позиция има вече заложени баркод1 и баркод2.\r\n"
                           "Желаете ли баркод2 да бъде заместен с Код-Pfizer?"))
        return false;
    TakeFromOthers(Code, ArticleID);
    Article.BARCODE1().isEmpty() ? Article.SetBARCODE1(Code) : Article.SetBARCODE2(Code);
    Article.Save();
    return true;
}
