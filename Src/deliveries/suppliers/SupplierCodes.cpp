#include "Src/deliveries/suppliers/SupplierCodes.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

namespace {

const QString FromEitherLink = R"(
    FROM SUPPLIER_CODE
    WHERE (SUPPLIER_ID = :SUPPLIER AND SUPPLIER_CODE = :CODE) OR (ARTICLE_ID = :ARTICLE AND SUPPLIER_ID + 0 = :SUPPLIER))";

} // namespace

void LinkSupplierCode(int SupplierID, int ArticleID, const QString& Code)
{
    if (Code.isEmpty())
        return;
    const TParams Link{{"SUPPLIER", SupplierID}, {"ARTICLE", ArticleID}, {"CODE", Code}};
    ChangeDatabase({lkArticles}, [&] {
        ExecSQL("DELETE" + FromEitherLink, Link);
        ExecSQL(R"(INSERT INTO SUPPLIER_CODE (ID, ARTICLE_ID, SUPPLIER_ID, SUPPLIER_CODE)
                   VALUES (NEXT VALUE FOR SUPPLIER_CODE_ID, :ARTICLE, :SUPPLIER, :CODE))",
                Link);
    });
}

void LearnSupplierCode(int SupplierID, int ArticleID, const QString& Code, ECodeClash OnClash)
{
    if (Code.isEmpty())
        return;
    const TKeyItems Links = FillKeyedListsFromQuery(
        "SELECT ARTICLE_ID, SUPPLIER_CODE" + FromEitherLink, "ARTICLE_ID", "SUPPLIER_CODE",
        {{"SUPPLIER", SupplierID}, {"ARTICLE", ArticleID}, {"CODE", Code}});
    if (Links.size() > 1 && OnClash == ECodeClash::Leave)
        return;
    if (Links.size() > 1)
        throw EError(Format("Вече съществува стока от този доставчик или\r\n"
                            "доставчикът вече използва този код на съответствие за друга стока!\r\n"
                            "Код стока: %d, Код на доставчика: %s",
                            {Links[0].Key, Links[0].Text}));
    if (Links.empty() || Links[0].Key != ArticleID || Links[0].Text != Code)
        LinkSupplierCode(SupplierID, ArticleID, Code);
}
