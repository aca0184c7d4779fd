#include "Src/deliveries/receipt/Release.h"

#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/shared-ui/login/LoginForm.h"

#include <QCoreApplication>

bool MayRelease(TDeliveryKind Kind)
{
    return UserHasRight(GetCurrentUserID(), Kind == dkNZOK ? raReleaseFundGoods : raReleaseGoods);
}

std::optional<TRelease> AskRelease(QWidget* Owner)
{
    QString Remark;
    if (!InputQueryDlg("Разрешаване за изписване", "Забележка:", Remark))
        return {};
    TLoginForm Login(Owner);
    if (!Login.Execute())
        return {};
    if (!UserHasRight(Login.UserID(), raWork)) {
        ShowError("Този потребител няма право да ползва " + QCoreApplication::applicationName() + ".");
        return {};
    }
    return TRelease{Login.UserID(), Remark.left(200)};
}
