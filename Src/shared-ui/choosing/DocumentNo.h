#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

#include <optional>

struct TDocumentNo {
    int No;
    bool IsNew; // no document of this kind has the number yet
};

// Asks for a document's number: the next free one is proposed, and the documents there are can be chosen from
// their lookup. Their numbers stand in its KeyField. Nothing when the user gave up.
//
//     const auto Order = SelectDocumentNo({
//         .Caption = "Поръчки",
//         .Key = "OrderSelect",
//         .Sql = "SELECT DOCUMENT_NO, DOCUMENT_DATE FROM DELIVERY_ORDER ORDER BY DOCUMENT_NO",
//         .Columns = {{"DOCUMENT_NO", "Номер", 10}, {"DOCUMENT_DATE", "Дата", 12}},
//         .KeyField = "DOCUMENT_NO",
//     });
std::optional<TDocumentNo> SelectDocumentNo(const TDocumentLookup& Documents, QWidget* Owner = nullptr);
