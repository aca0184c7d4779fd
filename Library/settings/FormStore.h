#pragma once

#include "Platform/settings/Settings.h"

#include <QObject>
#include <QPointer>
#include <QWidget>

#include <functional>

enum TStoredFormProp { sfpLeft = 1, sfpTop = 2, sfpWidth = 4, sfpHeight = 8, sfpState = 16 };
Q_DECLARE_FLAGS(TStoredFormProps, TStoredFormProp)
Q_DECLARE_OPERATORS_FOR_FLAGS(TStoredFormProps)

// A window with this member opens where and as large as the user left it, and never off the screen:
//
//     TDVFormStore FormStore{*this};
//
// It may keep more under the same key: what the user has set in controls, and values of its own.
//
//     FormStore.Keep({cbSort, edArticle, cbxUsePackQuantities, Splitter});
//     FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("LastFolder", FFolder); };
//     FormStore.OnRestoreSettings = [this](TSettings& R) { FFolder = R.Read("LastFolder", FFolder); };
//
// The key ends in the name of the window's class. Whoever renames the class gives the window its old name
// with setObjectName, or each user loses his columns, widths and last answers.
//
// All this is restored before the window first shows and stored whenever it closes. A child of the main frame
// takes the place that the frame gives it; only the further values are kept.
class TDVFormStore : public QObject {
    Q_OBJECT

public:
    explicit TDVFormStore(QWidget& Form);
    ~TDVFormStore() override;

    // Below the user's root. Null, as at first, is the program's key with the name of the form; when it is
    // empty, nothing is kept.
    QString Key;
    TStoredFormProps StoredProps = sfpLeft | sfpTop | sfpWidth | sfpHeight;
    bool Enabled = true;
    int DefaultWidth = 0; // 0: the form's own
    int DefaultHeight = 0;

    std::function<void(QString& Key)> OnGetKey;
    std::function<void(TSettings& R)> OnRestoreSettings;
    std::function<void(TSettings& R)> OnStoreSettings;

    void Keep(const QList<QWidget*>& Controls) { FControls += Controls; }

    // A form calls these itself when it needs its settings
    // before it shows, or changes its key while it is open.
    void RestorePlacement();
    void SavePlacement();

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    void WithKey(const std::function<void(TSettings& R)>& Work);

    QWidget& FForm;
    QString FFormKey;
    QList<QWidget*> FControls;
    bool FActivated = false;
    bool FSaved = false;
};
