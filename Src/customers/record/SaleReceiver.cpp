#include "Src/customers/record/SaleReceiver.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

namespace {

const TRecordTable ReceiverTable{"SALE_RECEIVER",
                                 {"ID", "IS_SAME_AS_CUSTOMER=IsSameAsCustomer", "IDENTIFIER=Identifier",
                                  "IDENTIFIER_TYPE=IdentifierType", "FIRST_NAME=FirstName",
                                  "LAST_NAME=LastName"}};

} // namespace

TDialogControls TSaleReceiver::GetDialogControls() const
{
    const TKeyItems Types =
        FillKeyedListsFromQuery(R"(SELECT 1 ID, CAST('ЕГН' AS VARCHAR(500)) NAME FROM RDB$DATABASE
                                   UNION ALL
                                   SELECT CAST(KEY_DATA AS INTEGER), DATA2 FROM NHIS_CL004
                                   WHERE KEY_DATA <> '1'
                                   ORDER BY 1)",
                                "ID", "NAME");
    return {
        {"IsSameAsCustomer", "Пациентът е получател"}, {"Identifier", "Перс. идентификатор", MaxLength(200)},
        {"IdentifierType", "Тип идент. :", Types},     {"FirstName", "Име", MaxLength(200)},
        {"LastName", "Фамилия", MaxLength(200)},
    };
}

void TSaleReceiver::Load(int ID)
{
    Clear();
    ReceiverTable.Load(*this, ID);
    SetIdentifierType(qMax(1, IdentifierType()));
    SetModified(false);
}

void TSaleReceiver::Save()
{
    constexpr int Longest = 255;
    SetIdentifier(Identifier().left(Longest));
    SetFirstName(FirstName().left(Longest));
    SetLastName(LastName().left(Longest));
    ReceiverTable.StoreRow(*this);
}

void TSaleReceiver::Delete(int ID)
{
    ReceiverTable.Delete(ID);
}
