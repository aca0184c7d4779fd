#include "Src/maker/help/WhatsNewForm.h"

#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"

#include <QDir>

static QString ReadReleaseNotes(const QString& FileName)
try {
    return TXMLDocument::Decode(ReadFile(FileName));
} catch (const EError&) {
    throw EError("Не може да бъде намерен или отворен файл " + QDir::toNativeSeparators(FileName));
}

TWhatsNewForm::TWhatsNewForm(const QString& FileName) : TTVNForm("Какво Ново")
{
    memWhatsNew->setPlainText(ReadReleaseNotes(FileName));
    memWhatsNew->setReadOnly(true);
    memWhatsNew->setLineWrapMode(QPlainTextEdit::NoWrap);
    Lay({{memWhatsNew}, {acClose}});
    setObjectName("WhatsNewForm");
}
