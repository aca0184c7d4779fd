#include "Platform/settings/Secret.h"

#include "Platform/values/Errors.h"

#include <QCryptographicHash>
#include <QMessageAuthenticationCode>
#include <QSysInfo>

#include <openssl/evp.h>

#include <memory>

namespace {

const QString Mark = "secret:";
constexpr int NonceSize = 12, TagSize = 16;

QByteArray Keyed(const QByteArray& Purpose, const QByteArray& Text)
{
    static const QByteArray Machine = QSysInfo::machineUniqueId().isEmpty()
                                          ? QSysInfo::machineHostName().toUtf8()
                                          : QSysInfo::machineUniqueId();
    const QByteArray Key = QMessageAuthenticationCode::hash(Purpose, Machine, QCryptographicHash::Sha256);
    return QMessageAuthenticationCode::hash(Text, Key, QCryptographicHash::Sha256);
}

uchar* AsBytes(QByteArray& Array)
{
    return reinterpret_cast<uchar*>(Array.data());
}

const uchar* AsBytes(const QByteArray& Array)
{
    return reinterpret_cast<const uchar*>(Array.constData());
}

// AES-256 in Galois counter mode, either way. The tag proves that nobody has changed the text.
bool Crypt(bool Encrypting, const QByteArray& Nonce, const QByteArray& Text, QByteArray& Result,
           QByteArray& Tag)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> Cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    const QByteArray Key = Keyed("Tavorin settings", "key");
    Result.resize(Text.size());
    int Done = 0;
    int Rest = 0;
    return EVP_CipherInit_ex(Cipher.get(), EVP_aes_256_gcm(), nullptr, AsBytes(Key), AsBytes(Nonce),
                             Encrypting) &&
           (Encrypting || EVP_CIPHER_CTX_ctrl(Cipher.get(), EVP_CTRL_GCM_SET_TAG, TagSize, Tag.data())) &&
           EVP_CipherUpdate(Cipher.get(), AsBytes(Result), &Done, AsBytes(Text),
                            static_cast<int>(Text.size())) &&
           EVP_CipherFinal_ex(Cipher.get(), AsBytes(Result) + Done, &Rest) > 0 &&
           (!Encrypting || EVP_CIPHER_CTX_ctrl(Cipher.get(), EVP_CTRL_GCM_GET_TAG, TagSize, Tag.data()));
}

// A bound control may write what the user typed; nothing converts the other way.
const bool ConverterRegistered =
    QMetaType::registerConverter<QString, TSecret>([](const QString& Words) { return TSecret(Words); });

} // namespace

QString TSecret::ToStored() const
{
    if (IsEmpty())
        return {};
    // The nonce comes from the words, so that an unchanged secret keeps its form and isn't written again.
    const QByteArray Words = FWords.toUtf8();
    const QByteArray Nonce = Keyed("Tavorin nonce", Words).left(NonceSize);
    QByteArray Hidden;
    QByteArray Tag(TagSize, '\0');
    Check(Crypt(true, Nonce, Words, Hidden, Tag), "The secret could not be encrypted");
    return Mark + QString::fromLatin1((Nonce + Tag + Hidden).toBase64());
}

bool TSecret::FromStored(const QString& Stored, TSecret& Secret)
{
    if (!Stored.startsWith(Mark)) {
        Secret = TSecret(Stored);
        return true;
    }
    const QByteArray Packed = QByteArray::fromBase64(Stored.mid(Mark.size()).toLatin1());
    if (Packed.size() <= NonceSize + TagSize)
        return false;
    QByteArray Tag = Packed.mid(NonceSize, TagSize);
    QByteArray Words;
    if (!Crypt(false, Packed.left(NonceSize), Packed.mid(NonceSize + TagSize), Words, Tag))
        return false;
    Secret = TSecret(QString::fromUtf8(Words));
    return true;
}
