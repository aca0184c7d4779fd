#include "Src/core/Inventorisation.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"

TInventorisation Inventorisation;

bool TInventorisation::IsActive(bool Refresh)
{
    if (Refresh)
        FActive = QueryHasRows("SELECT FIRST 1 ID FROM ARTICLE WHERE IS_INVENTORISED = 'T'");
    return FActive;
}

bool TInventorisation::IsImmediateActive(bool Refresh)
{
    if (Refresh)
        FImmediate = QueryHasRows("SELECT FIRST 1 ID FROM INV_COR WHERE DOCUMENT_TYPE_ID IN (12, 13, 14)");
    return FImmediate;
}

void TInventorisation::HandleDatabaseEvent(const QString& Name)
{
    if (Name == "INV_START" || Name == "INV_END")
        FActive = Name == "INV_START";
    else if (Name == "IMED_INV_START" || Name == "IMED_INV_END")
        FImmediate = Name == "IMED_INV_START";
}

void KeepCounted(const QList<int>& ArticleIDs, const std::function<void()>& Work)
{
    const auto Counted = [&] {
        QStringList Names;
        for (const int ID : ArticleIDs)
            Names += FillStringsFromQuery(R"(SELECT A.CYR_NAME
                                             FROM INVENTORY_CHECK C
                                             JOIN ARTICLE A ON A.ID = C.ARTICLE_ID
                                             WHERE C.ARTICLE_ID = :ID)",
                                          "CYR_NAME", {{"ID", ID}});
        return Names;
    };
    QStringList Lost = Counted();
    Work();
    for (const QString& Name : Lost.isEmpty() ? QStringList() : Counted())
        Lost.removeAll(Name);
    Lost.removeDuplicates();
    if (!Lost.isEmpty())
        AfterCommit([Lost] {
            ShowWarning(
                "Преброеното от текущата инвентаризация отпада заради корекцията. Пребройте отново:\r\n" +
                Lost.join("\r\n"));
        });
}
