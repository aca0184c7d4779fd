#include "Src/special-sales/veterans/VeteranGenericaNomForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Messages.h"

TVeteranGenericaNomForm::TVeteranGenericaNomForm(QWidget* Owner)
    : TListForm("Генерични наименования - Ветерани", Owner)
{
    setObjectName("VeteranGenericaNomForm");
    List(dgrGenerics, "SELECT ID, GENERICA FROM VETERAN_GENERICA", "GENERICA");
}

int TVeteranGenericaNomForm::EditRecord(int ID)
{
    const bool IsNew = ID < 0;
    QString Name = IsNew ? QString() : Records()["GENERICA"].AsString();
    if (!InputQueryDlg(IsNew ? "Въведете ново генерично наименование" : "Редакция на генерично наименование",
                       "Генерика :", Name))
        return 0;
    if (Name.trimmed().isEmpty() || Name.size() > 255)
        throw EError("Въведете генерично наименование до 255 знака.");
    ChangeDatabase({}, [&] {
        if (QueryHasRows("SELECT 1 FROM VETERAN_GENERICA WHERE ID <> :ID AND GENERICA = :NAME",
                         {{"ID", ID}, {"NAME", Name}}))
            throw EError("Генеричното наименование вече присъства в списъка!");
        ID = StoreRow("VETERAN_GENERICA", ID, {{"GENERICA", Name}});
    });
    return ID;
}

void TVeteranGenericaNomForm::DeleteRecord(int ID)
{
    ChangeDatabase({}, [&] { ExecSQL("DELETE FROM VETERAN_GENERICA WHERE ID = :ID", {{"ID", ID}}); });
}

QString TVeteranGenericaNomForm::DeleteQuestion() const
{
    return "Сигурни ли сте, че желаете да изтриете генеричното наименование от списъка?";
}
