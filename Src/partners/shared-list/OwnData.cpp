#include "Src/partners/shared-list/OwnData.h"

#include "Library/exchange/XMLText.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/partners/shared-list/SharedListService.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QElapsedTimer>
#include <QThread>

namespace {

constexpr int ArticlesInOne = 1000;

QStringList List(const QString& Name, const QStringList& Elements)
{
    return QStringList{XMLOpenTag(Name)} + Elements + QStringList{XMLCloseTag(Name)};
}

QString Text(TDataSet& Row, const char* Column)
{
    return Row[Column].AsString();
}

void SendPartnerInfo(const QString& ListName, const QStringList& Elements, const QString& WaitText)
{
    SendToSharedList("registerPartnerProducts", List("partner_info", List(ListName, Elements)),
                     "Грешка при регистриране на данни за номенклатури на аптеката: ", WaitText);
}

// Waits a little, so that the service isn't flooded.
void Breathe()
{
    constexpr int Pause = 1000, Step = 20; // ms
    TServiceWait Wait("Изпращане на данни ...");
    QElapsedTimer Waited;
    for (Waited.start(); !Waited.hasExpired(Pause); QThread::msleep(Step))
        Wait.Pulse();
}

void SendArticles()
{
    for (int LastID = GetQueryValue("SELECT MIN(ID) - 1 FROM ARTICLE").toInt();;) {
        const auto Rows =
            OpenQuery(R"(SELECT FIRST (:MOST) A.ID, A.CYR_NAME, COALESCE(A.PRODUCER_ID, 0) PRODUCER_ID, I.UPC
                         FROM ARTICLE A
                         LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
                         WHERE A.ID > :LAST
                         ORDER BY A.ID)",
                      {{"LAST", LastID}, {"MOST", ArticlesInOne}});
        if (Rows->IsEmpty())
            return;
        const int FirstID = (*Rows)["ID"].AsInteger();
        QStringList Elements;
        for (; !Rows->IsEof(); Rows->Next()) {
            LastID = (*Rows)["ID"].AsInteger();
            Elements += SharedListElement("product", {{"id", Text(*Rows, "ID")},
                                                      {"name", Text(*Rows, "CYR_NAME")},
                                                      {"manufacturer_id", Text(*Rows, "PRODUCER_ID")},
                                                      {"remark", ""},
                                                      {"upc", Text(*Rows, "UPC")}});
        }
        SendPartnerInfo("products", Elements, Format("Стоки... (%d ... %d)", {FirstID, LastID}));
        Breathe();
        if (Elements.size() < ArticlesInOne)
            return;
    }
}

void SendNames(const QString& Table, const QString& Name, const QString& WaitText)
{
    QStringList Elements;
    const auto Rows = OpenQuery("SELECT ID, NAME FROM " + Table + " ORDER BY ID");
    for (; !Rows->IsEof(); Rows->Next())
        Elements += SharedListElement(Name, {{"id", Text(*Rows, "ID")}, {"name", Text(*Rows, "NAME")}});
    SendPartnerInfo(Name + 's', Elements, WaitText);
}

} // namespace

void SendOwnNomenclature()
{
    SendArticles();
    SendNames("PRODUCER", "manufacturer", "Производители...");
    Breathe();
    SendNames("SUPPLIER", "supplier", "Доставчици...");
}

void SendOwnSupplierCodes()
{
    QStringList Elements;
    const auto Rows = OpenQuery(R"(SELECT I.UPC, U.ID, C.SUPPLIER_CODE
                                   FROM UPL_SUPPLIER U
                                   JOIN SUPPLIER S ON S.BULSTAT = U.EIK
                                   JOIN SUPPLIER_CODE C ON C.SUPPLIER_ID = S.ID
                                   JOIN ARTICLE_INFO I ON I.ID = C.ARTICLE_ID
                                   JOIN UPL_PRODUCT P ON P.UPC = I.UPC
                                   WHERE U.EIK <> ''
                                     AND NOT EXISTS (SELECT 1 FROM UPL_MAPPING M
                                                     WHERE M.UPC = I.UPC AND M.UPL_SUPPLIER_ID = U.ID)
                                   ORDER BY I.UPC, U.ID)");
    for (; !Rows->IsEof(); Rows->Next())
        Elements += SharedListElement("product_mapping", {{"upc", Text(*Rows, "UPC")},
                                                          {"upl_supplier_id", Text(*Rows, "ID")},
                                                          {"supplier_key", Text(*Rows, "SUPPLIER_CODE")}});
    SendToSharedList("registerPartnerMappings", List("product_mappings", Elements),
                     "Грешка при регистриране на данни за кодове на съответствие",
                     "Кодове на съответствие...");
}
