#include "Library/settings/FormStore.h"

#include "Library/settings/KeptValue.h"
#include "Library/settings/Placement.h"
#include "Platform/settings/Registry.h"
#include "Platform/values/Errors.h"

#include <QEvent>

namespace {

// The name that the form was given, or that of its class: TSalesForm keeps its settings under SalesForm.
QString FormName(const QWidget& Form)
{
    const QString Class = Form.metaObject()->className();
    return Form.objectName().isEmpty() ? Class.mid(Class.startsWith('T') ? 1 : 0) : Form.objectName();
}

} // namespace

TDVFormStore::TDVFormStore(QWidget& Form) : FForm(Form)
{
    Form.installEventFilter(this);
}

// The controls and handlers of a form that goes away while
// it is open are gone by now; its place is still known.
TDVFormStore::~TDVFormStore()
{
    if (!FActivated || FSaved)
        return;
    FControls.clear();
    OnStoreSettings = {};
    SavePlacement();
}

bool TDVFormStore::eventFilter(QObject* Target, QEvent* Event)
{
    if (Target != &FForm || Event->spontaneous())
        return false;
    if (Event->type() == QEvent::Show) {
        FSaved = false;
        if (!FActivated)
            RestorePlacement();
    } else if (Event->type() == QEvent::Hide && FActivated && !FSaved) {
        SavePlacement();
    }
    return false;
}

void TDVFormStore::WithKey(const std::function<void(TSettings& R)>& Work)
{
    if (FFormKey.isEmpty())
        FFormKey = "Software\\Dravik\\Tavorin\\" + FormName(FForm);
    QString Path = Key.isNull() ? FFormKey : Key;
    if (OnGetKey)
        OnGetKey(Path);
    if (!Enabled || Path.isEmpty())
        return;
    Remember([&] {
        TRegIniFile R(TRegistryRoot::User);
        if (!R.OpenKey(Path, true))
            throw EError(
                "Разположението на прозореца не може да се пази: няма достъп до настройките на потребителя.");
        Work(R);
    });
}

void TDVFormStore::RestorePlacement()
{
    WithKey([this](TSettings& R) {
        if (FForm.isWindow())
            RestorePlace(FForm, R, StoredProps, {DefaultWidth, DefaultHeight});
        for (QWidget* Control : FControls)
            RestoreControl(*Control, R);
        if (OnRestoreSettings)
            OnRestoreSettings(R);
    });
    FActivated = true;
}

void TDVFormStore::SavePlacement()
{
    Check(FActivated, "FormStore not activated yet");
    FSaved = true;
    WithKey([this](TSettings& R) {
        R.Together([&] {
            if (FForm.isWindow())
                StorePlace(FForm, R, StoredProps);
            for (const QWidget* Control : FControls)
                StoreControl(*Control, R);
            if (OnStoreSettings)
                OnStoreSettings(R);
        });
    });
}
