#include "Src/core/users/FirstPassword.h"

#include "Library/dialogs/DVDialog.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Scramble.h"

#include <QLineEdit>

namespace {

class TFirstPasswordDialog : public TDVDialog {
public:
    PARAMETER(QString, Password, "Парола:");
    PARAMETER(QString, Again, "Още веднъж:");

    explicit TFirstPasswordDialog(const QString& User) : TDVDialog("Нова аптека: парола на " + User)
    {
        DlgWidth = 420;
    }

private:
    void InitForm() override
    {
        TDVDialog::InitForm();
        for (const TDVCustomParam* Each :
             {static_cast<TDVCustomParam*>(&Password), static_cast<TDVCustomParam*>(&Again)})
            qobject_cast<QLineEdit*>(Each->Control())->setEchoMode(QLineEdit::Password);
    }
    void CheckForm() override
    {
        if (Password.Entered() == Again.Entered() && !Password.Entered().isEmpty())
            return;
        Password.Control()->setFocus();
        if (Password.Entered().isEmpty())
            throw EError("Изберете парола: с нея администраторът влиза в програмата.");
        throw EError("Двете пароли се различават. Въведете ги отново.");
    }
};

} // namespace

bool EnsureFirstPassword()
{
    if (QueryHasRows("SELECT 1 FROM APP_USER WHERE PWD IS NOT NULL"))
        return true;
    const auto First = OpenQuery("SELECT FIRST 1 ID, NAME FROM APP_USER WHERE GROUP_ID = 1 ORDER BY ID");
    if (First->IsEmpty())
        return true;
    TFirstPasswordDialog Dialog(First->Field("NAME").AsString());
    if (!Dialog.Execute())
        return false;
    ChangeDatabase({lkSettings}, [&] {
        ExecSQL("UPDATE APP_USER SET PWD = :PWD WHERE ID = :ID AND PWD IS NULL",
                {{"PWD", ScrambleText(Dialog.Password)}, {"ID", First->Field("ID").AsInteger()}});
    });
    return true;
}
