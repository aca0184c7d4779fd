#include "Library/settings/FormStore.h"
#include "Platform/forms/MainFrame.h"
#include "Platform/settings/Registry.h"
#include "Tests/Support/SettingsFolder.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QScreen>

#include <gtest/gtest.h>

using testing::Test;

namespace {

class TNotesForm : public TForm {
    Q_OBJECT

public:
    CONTROL(QLineEdit, edArticle);
    CONTROL(QCheckBox, cbxUsePacks);

    explicit TNotesForm() : TForm("Бележки")
    {
        Lay({{"Стока:", edArticle}, {cbxUsePacks}});
        FormStore.Keep({edArticle, cbxUsePacks});
        FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("LastFolder", Folder); };
        FormStore.OnRestoreSettings = [this](TSettings& R) { Folder = R.Read("LastFolder", "C:\\"); };
    }

    QString Folder;
    TDVFormStore FormStore{*this};
};

class FormStore : public Test {
protected:
    TRegIniFile Key(const QString& Name = "NotesForm")
    {
        TRegIniFile R(TRegistryRoot::User);
        EXPECT_TRUE(R.OpenKey("Software\\Dravik\\Tavorin\\" + Name, true));
        return R;
    }

    TSettingsFolder Folder;
    const QRect Screen = QGuiApplication::primaryScreen()->availableGeometry();
};

} // namespace

TEST_F(FormStore, WindowOpensAsItWasLeft)
{
    {
        TNotesForm Form;
        Form.show();
        EXPECT_LE((Form.frameGeometry().center() - Screen.center()).manhattanLength(), 40);
        Form.setGeometry(60, 70, 420, 310);
        Form.edArticle->setText("Аспирин");
        Form.cbxUsePacks->setChecked(true);
        Form.Folder = "D:\\Справки";
        Form.close();
    }
    TNotesForm Form;
    Form.show();
    EXPECT_EQ(Form.geometry(), QRect(60, 70, 420, 310));
    EXPECT_EQ(Form.edArticle->text(), "Аспирин");
    EXPECT_TRUE(Form.cbxUsePacks->isChecked());
    EXPECT_EQ(Form.Folder, "D:\\Справки");
}

TEST_F(FormStore, PlaceOffTheScreenIsMovedOntoIt)
{
    const struct {
        QRect Stored;
        QPoint Corner; // the corner of the screen in which the window is put
    } Cases[] = {
        {{Screen.right() - 50, Screen.bottom() - 50, 300, 200}, Screen.bottomRight()},
        {{-5000, -5000, 300, 200}, Screen.topLeft()},
        {{100, 100, Screen.width() + 500, Screen.height() + 500}, Screen.topLeft()},
    };
    for (const auto& Case : Cases) {
        TRegIniFile R = Key();
        R.Write("Left", Case.Stored.left());
        R.Write("Top", Case.Stored.top());
        R.Write("Width", Case.Stored.width());
        R.Write("Height", Case.Stored.height());
        TNotesForm Form;
        Form.show();
        if (Case.Stored.width() < Screen.width())
            EXPECT_EQ(Form.size(), Case.Stored.size());
        else
            EXPECT_TRUE(Screen.contains(Form.frameGeometry()))
                << "remembered with larger letters or another screen";
        if (Case.Corner == Screen.topLeft())
            EXPECT_TRUE(QRect(Case.Corner, QSize(8, 32)).contains(Form.pos())) << "but for the frame";
        else
            EXPECT_TRUE(Screen.contains(Form.frameGeometry()));
    }
}

TEST_F(FormStore, WindowWithoutAStoredSizeIsNoLargerThanItsScreen)
{
    TNotesForm Form;
    Form.resize(2 * Screen.width(), 300);
    Form.show();
    EXPECT_TRUE(Screen.contains(Form.frameGeometry()));
    EXPECT_EQ(Form.height(), 300);
}

TEST_F(FormStore, MaximisedWindowKeepsItsNormalSizeAndAState)
{
    {
        TNotesForm Form;
        Form.FormStore.StoredProps |= sfpState;
        Form.resize(333, 222);
        Form.show();
        Form.showMaximized();
        Form.close();
    }
    EXPECT_EQ(Key().Read("Width", 0), 333);
    TNotesForm Form;
    Form.FormStore.StoredProps |= sfpState;
    Form.show();
    EXPECT_TRUE(Form.isMaximized());
    Form.showNormal();
    EXPECT_EQ(Form.size(), QSize(333, 222));
}

TEST_F(FormStore, FixedWindowKeepsItsSizeAndADisabledStoreNothing)
{
    {
        TNotesForm Form;
        Form.layout()->setSizeConstraint(QLayout::SetFixedSize);
        Form.show();
    }
    EXPECT_TRUE(Key().Has({}, "Left"));
    EXPECT_FALSE(Key().Has({}, "Width"));

    TNotesForm Form;
    Form.FormStore.Key = "";
    Form.setObjectName("Other");
    Form.show();
    Form.close();
    EXPECT_TRUE(Key("Other").GetValueNames({}).isEmpty());
    EXPECT_THROW(TDVFormStore(Form).SavePlacement(), EAssertion);
}

TEST_F(FormStore, ChildOfTheMainFrameKeepsItsValuesButNoPlace)
{
    for (const QString Before : {"", "Аспирин"}) {
        TMainFrame Frame("Аптека");
        Frame.show();
        auto* Child = new TNotesForm;
        Frame.ShowChild(Child);
        EXPECT_EQ(Child->edArticle->text(), Before);
        Child->edArticle->setText("Аспирин");
        EXPECT_TRUE(Frame.close());
    }
    EXPECT_FALSE(Key().Has({}, "Left"));
}

#include "FormStoreTest.moc"
