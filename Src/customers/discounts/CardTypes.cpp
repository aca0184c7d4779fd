#include "Src/customers/discounts/CardTypes.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"

QList<TCustomerCardType> LoadCardTypes()
{
    QList<TCustomerCardType> Types;
    const auto Rows = OpenQuery("SELECT * FROM CUSTOMER_CARD_TYPE ORDER BY ID");
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Types.append(
            {Row["ID"].AsInteger(), Row["BARCODE_PREFIX"].AsString(), Row["DISPLAY_NAME"].AsString()});
    return Types;
}

void SaveCardTypes(const QList<TCustomerCardType>& Loaded, const QList<TCustomerCardType>& Types)
{
    const auto Values = [](const TCustomerCardType& Type) {
        return TParams{{"BARCODE_PREFIX", Type.BarcodePrefix.left(20)},
                       {"DISPLAY_NAME", Type.DisplayName.left(100)}};
    };
    ChangeDatabase({lkSettings}, [&] {
        for (const TCustomerCardType& Type : Types) {
            const auto Before = std::ranges::find(Loaded, Type.ID, &TCustomerCardType::ID);
            if (Before == Loaded.end())
                StoreRow("CUSTOMER_CARD_TYPE", Type.ID, Values(Type));
            else if (*Before != Type)
                StoreRow("CUSTOMER_CARD_TYPE", Type.ID, Values(Type), Values(*Before));
        }
        for (const TCustomerCardType& Type : Loaded)
            if (std::ranges::find(Types, Type.ID, &TCustomerCardType::ID) == Types.end())
                ExecSQL("DELETE FROM CUSTOMER_CARD_TYPE WHERE ID = :ID", {{"ID", Type.ID}});
    });
}

int FindCardTypeByBarcode(const QString& Barcode)
{
    const auto Types = OpenQuery("SELECT ID, BARCODE_PREFIX FROM CUSTOMER_CARD_TYPE ORDER BY ID");
    for (TDataSet& Type = *Types; !Type.IsEof(); Type.Next())
        if (Barcode.startsWith(Type["BARCODE_PREFIX"].AsString()))
            return Type["ID"].AsInteger();
    return 0;
}

double GetCardTypeGroupDiscount(int CardTypeID, int ArticleGroupID)
{
    return GetQueryValue(
               "SELECT DISCOUNT FROM CUST_CARD_GROUP_DISCOUNT WHERE CARD_TYPE_ID = :CARD AND GROUP_ID = :GROUP_ID",
               {{"CARD", CardTypeID}, {"GROUP_ID", ArticleGroupID}})
        .toDouble();
}
