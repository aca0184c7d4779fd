#include "Src/shared-ui/forms/Legend.h"

QLabel* Legend(const std::vector<TLegendEntry>& Entries)
{
    QStringList Parts;
    for (const TLegendEntry& Entry : Entries) {
        QString Part;
        for (const QColor& Colour : Entry.Colours)
            Part += "<span style='background:" + Colour.name() + "'>&nbsp;&nbsp;&nbsp;&nbsp;</span> ";
        const QString Text = Entry.Text.toHtmlEscaped().replace(' ', "&nbsp;");
        Parts += Part +
                 (Entry.Ink.isValid() ? "<b style='color:" + Entry.Ink.name() + "'>" + Text + "</b>" : Text);
    }
    auto* Line = new QLabel(Parts.join("&nbsp;&nbsp; "));
    Line->setTextFormat(Qt::RichText);
    return Line;
}
