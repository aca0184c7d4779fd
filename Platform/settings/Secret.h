#pragma once

#include <QMetaType>
#include <QString>

// A password or another secret of a service. As a property it marks itself: settings keep it encrypted, and
// what shows, logs or exports values as text finds nothing in it. Who needs the words asks for them.
//
//     PUBLISHED(TSecret, EMVSClientSecret)
//     Login(EMVSClientID(), EMVSClientSecret().Reveal());
class TSecret {
public:
    TSecret() = default;
    explicit TSecret(const QString& Words) : FWords(Words) {}

    const QString& Reveal() const { return FWords; }
    bool IsEmpty() const { return FWords.isEmpty(); }
    bool operator==(const TSecret&) const = default;

    // The form for settings files. Only this computer can read it back: a copied file gives nothing away.
    QString ToStored() const;

    // A text that was stored in the clear by an earlier version is taken as it is; false when it was
    // encrypted elsewhere or is damaged.
    static bool FromStored(const QString& Stored, TSecret& Secret);

private:
    QString FWords;
};

Q_DECLARE_METATYPE(TSecret)
