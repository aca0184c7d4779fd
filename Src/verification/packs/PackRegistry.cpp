#include "Src/verification/packs/PackRegistry.h"

#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ExactClock.h"
#include "Src/core/users/Session.h"

namespace {

int TheLocalClientID = -1;

TParams PackValues(const TProductInfo& Product)
{
    return {{"PRODUCT_CODE", Storable(Product.ProductCode, 50)},
            {"SERIAL_NUMBER", Storable(Product.Serial, 50)},
            {"BATCH_ID", Storable(Product.Batch, 50)},
            {"EXPIRY_DATE", Storable(Product.ExpiryDate, 20)}};
}

} // namespace

QString Storable(const QString& Text, int Length)
{
    return Text.isEmpty() ? QString("") : FromWin1251(ToWin1251(Text.left(Length)));
}

int FindEMVSPack(const TProductInfo& Product)
{
    const QVariant ID = GetQueryValue(R"(SELECT ID
                                         FROM EMVS_PACK
                                         WHERE PRODUCT_CODE = :PRODUCT_CODE AND SERIAL_NUMBER = :SERIAL_NUMBER
                                           AND BATCH_ID = :BATCH_ID AND EXPIRY_DATE = :EXPIRY_DATE)",
                                      PackValues(Product));
    return ID.isNull() ? -1 : ID.toInt();
}

int RegisterEMVSPack(const TProductInfo& Product, const QString& BarcodeText)
{
    int ID = FindEMVSPack(Product);
    if (ID >= 0)
        return ID;
    ChangeDatabase({lkPacks}, [&] {
        ID = FindEMVSPack(Product); // another workstation may have been first
        if (ID >= 0)
            return;
        ID = NextID("EMVS_PACK_ID");
        TParams Values = PackValues(Product);
        Values.append({{"ID", ID}, {"TEXT", Storable(BarcodeText, 500)}, {"USER_ID", GetCurrentUserID()}});
        ExecSQL(
            R"(INSERT INTO EMVS_PACK (ID, PRODUCT_CODE, SERIAL_NUMBER, BATCH_ID, EXPIRY_DATE, BARCODE_TEXT,
                                      REGISTER_DATE, USER_ID)
               VALUES (:ID, :PRODUCT_CODE, :SERIAL_NUMBER, :BATCH_ID, :EXPIRY_DATE, :TEXT,
                       CURRENT_TIMESTAMP, :USER_ID))",
            Values);
    });
    return ID;
}

TProductInfo LoadEMVSPackProductInfo(int PackID)
{
    const QStringList Values = GetQueryValue(R"(SELECT PRODUCT_CODE, SERIAL_NUMBER, BATCH_ID, EXPIRY_DATE
                                                FROM EMVS_PACK
                                                WHERE ID = :ID)",
                                             {{"ID", PackID}})
                                   .toStringList();
    return {Values.value(0), Values.value(1), Values.value(2), Values.value(3), pcsGS1};
}

void SetUnsettled(int PackID, bool Is)
{
    ChangeDatabase({lkPacks}, [&] {
        ExecSQL("UPDATE EMVS_PACK SET LOST_ANSWER = :LOST WHERE ID = :ID",
                {{"LOST", Is ? "T" : "F"}, {"ID", PackID}});
    });
}

bool IsUnsettled(int PackID)
{
    return QueryHasRows("SELECT 1 FROM EMVS_PACK WHERE ID = :ID AND LOST_ANSWER = 'T'", {{"ID", PackID}});
}

bool IsEMVSProductArticle(int ArticleID)
{
    return QueryHasRows("SELECT 1 FROM ARTICLE_INFO WHERE ID = :ID AND EMVS_PRODUCT = 'T'",
                        {{"ID", ArticleID}});
}

int LocalClientID()
{
    return TheLocalClientID;
}

void RegisterEMVSClient(const QString& ClientID, const QString& Workstation)
{
    const TParams Names{{"CLIENT_ID", Storable(ClientID, 100)}, {"LK", Storable(Workstation, 50)}};
    const auto Find = [&] {
        return GetQueryValue("SELECT ID FROM EMVS_CLIENT WHERE CLIENT_ID = :CLIENT_ID AND LK = :LK", Names);
    };
    if (Find().isNull())
        ChangeDatabase({lkPacks}, [&] {
            if (Find().isNull())
                ExecSQL(R"(INSERT INTO EMVS_CLIENT (ID, CLIENT_ID, LK)
                           VALUES (GEN_ID(EMVS_CLIENT_ID, 1), :CLIENT_ID, :LK))",
                        Names);
        });
    TheLocalClientID = Find().toInt();
    SetDBSessionContext("LocalClientID", QString::number(TheLocalClientID));
}
