#pragma once

// The server's client library, as only the files of this folder see it.

#include <firebird/Interface.h>
#include <ibase.h>

#include <QByteArray>

#include <memory>

namespace Fb {

using namespace Firebird;

IMaster& Master();
IProvider& Provider();

// A status object for a run of calls: each failure becomes an EDatabaseError.
class TStatus : public BaseStatusWrapper<TStatus> {
public:
    TStatus() : BaseStatusWrapper(Master().getStatus()) {}
    ~TStatus() { status->dispose(); }
    TStatus(const TStatus&) = delete;

    static void checkException(TStatus* Status);
};

struct TRelease {
    template <typename T>
    void operator()(T* Object) const
    {
        Object->release();
    }
};

// The library counts references; a reference of ours is given back when it goes out of scope.
template <typename T>
using TRef = std::unique_ptr<T, TRelease>;

// The parameter blocks of the library: the version, then tag, length and bytes of each item.
class TParameterBlock {
public:
    TParameterBlock(std::initializer_list<char> Version) : FBytes(Version.begin(), Version.size()) {}

    TParameterBlock& Add(char Tag, const QByteArray& Value)
    {
        FBytes += Tag;
        FBytes += static_cast<char>(Value.size());
        FBytes += Value;
        return *this;
    }

    const QByteArray& Bytes() const { return FBytes; }
    unsigned Size() const { return static_cast<unsigned>(FBytes.size()); }
    const unsigned char* Data() const { return reinterpret_cast<const unsigned char*>(FBytes.constData()); }

private:
    QByteArray FBytes;
};

// Every login names these rules. Without them the library also offers the server its old scheme, whose hash
// gives the password away to whoever answers as the server.
inline const QByteArray LoginRules = "AuthClient=Srp256, Srp\nWireCrypt=Required";

inline QByteArray Seconds(int Count) // as an item of such a block
{
    return QByteArray(1, static_cast<char>(Count)) + QByteArray(3, 0);
}

} // namespace Fb
