#include "Src/nomenclatures/ArticleGroup.h"

#include "Src/core/ChangeDatabase.h"
#include "Src/core/DatabaseRoutines.h"
#include "Src/core/RecordTable.h"

namespace {

const TRecordTable Table{"ARTICLE_GROUP",
                         {"ID", "NAME", "MAX_OVERRATE", "DEFAULT_DISCOUNT", "TICKET_GROUP", "DEFAULT_NZOK_DISCOUNT",
                          "CUSTOM_CARDS_DISCOUNT"}};

} // namespace

bool TArticleGroup::Load(int ID)
{
    if (!Table.Load(*this, ID))
        return false;
    FLoadedDiscount = DEFAULT_DISCOUNT();
    SetModified(false);
    return true;
}

void TArticleGroup::Save()
{
    const bool IsNew = ID() < 1;
    ChangeDatabase({lkArticles}, [&] {
        Table.Store(*this);
        if (!IsNew && DEFAULT_DISCOUNT() != FLoadedDiscount)
            ExecSQL("UPDATE ARTICLE SET DEFAULT_DISCOUNT = :DISCOUNT WHERE GROUP_ID = :ID",
                    {{"DISCOUNT", DEFAULT_DISCOUNT()}, {"ID", ID()}});
    });
    FLoadedDiscount = DEFAULT_DISCOUNT();
    SetModified(false);
}

void TArticleGroup::Delete(int ID)
{
    if (QueryHasRows("SELECT FIRST 1 ID FROM ARTICLE WHERE GROUP_ID = :ID", {{"ID", ID}}))
        throw EError("В групата има стоки. Преместете ги в друга група, преди да я изтриете.");
    ChangeDatabase({lkArticles}, [&] { Table.Delete(ID); });
}

void TArticleGroup::WriteToStream(TDVWriter& Writer) const
{
    Table.WriteToStream(*this, Writer);
}

void TArticleGroup::ReadFromStream(TDVReader& Reader)
{
    Table.ReadFromStream(*this, Reader);
    SetModified(false);
}

bool TArticleGroup::NameExists() const
{
    return QueryHasRows("SELECT ID FROM ARTICLE_GROUP WHERE UPPER(NAME) = UPPER(:NAME) AND ID <> :ID",
                        {{"NAME", NAME()}, {"ID", ID()}});
}
