/*
 * Takes a stream through registering, fetching and revoking, with the cookie 0 tried before and
 * after.
 */
#include "dtm/runtime/GIT.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FailureOf.h"
#include "platform/com/Stream.h"

TEST(GIT, HandsOutWhatIsRegistered) {
    // Declared first, so the stream is released before the apartment ends.
    const ComApartment apartment;
    IStreamPtr stream;
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);

    EXPECT_FALSE(GetGIT().GetInterface<IStream>(0));
    const DWORD cookie = GetGIT().RegisterInterface(stream);
    EXPECT_NE(cookie, 0u);
    EXPECT_EQ(GetGIT().GetInterface<IStream>(cookie), stream);
    GetGIT().RevokeInterface(cookie);
    EXPECT_FALSE(GetGIT().GetInterface<IStream>(cookie));
    GetGIT().RevokeInterface(0);
    // A null object is refused with an exception, not with a cookie.
    EXPECT_EQ(FailureOf([] { GetGIT().RegisterInterface(nullptr, IStream::iid); }), L"548");
}
