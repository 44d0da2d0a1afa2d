// Shows every control in a window on the display. Without a display it saves their pictures in a folder:
//
//     cmake --build --preset default --target Gallery && build/default/bin/Gallery [FOLDER]

#include <cstdio>

#include "platform/atl/gallery/GalleryDialog.h"
#include "platform/atl/gallery/GalleryPictures.h"
#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"
#include "platform/system/Text.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/X11Screen.h"

namespace {

bool ShowGallery() {
    CGalleryDialog gallery;
    if (!gallery.Create(nullptr)) return false;
    gallery.ShowWindow(SW_SHOW);
    MSG message;
    while (gallery.IsWindow() && GetMessageW(&message, nullptr, 0, 0) > 0) {
        if (!IsDialogMessageW(gallery, &message)) DispatchMessageW(&message);
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    CoInitialize(nullptr);
    const bool shown =
        SUCCEEDED(RegisterModule(CGalleryDialog::instruments)) &&
        (ConnectToDisplay() ? ShowGallery() : SaveGalleryPictures(FromUtf8(count > 1 ? arguments[1] : ".")));
    if (!shown) std::fputs("The gallery could not be shown: is Instruments.so beside the program?\n", stderr);
    CoUninitialize();
    return shown ? 0 : 1;
}
