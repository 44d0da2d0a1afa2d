/*
 * Checks registry scripts against the shared tree, and then the platform's own registry and class
 * id functions against what a script has written. The tests use one script, with two replacements,
 * that holds a key replaced as a whole, keys that stay, a key without a value, texts and a number.
 * The tree is one for the whole process, so the fixture empties it around each test.
 */
#include "platform/com/Registry.h"

#include <gtest/gtest.h>

#include "platform/com/ComError.h"
#include "platform/com/RegistryScript.h"

using com::RegistryScript;
using com::RegistryTree;

namespace {

// The path holds an apostrophe and a blank on purpose: put into a quoted text, neither may end
// that text early.
const RegistryScript::Replacements replacements = {{L"APPID", L"{11111111-2222-3333-4444-555555555555}"},
                                                   {L"MODULE", L"C:\\o'neil 1\\Thing.so"}};

// '%APPID%' stands where a key name is expected, so replacements are tried in names as well as in
// texts.
constexpr const wchar_t* script =
    LR"(
HKCR
{
    NoRemove AppID
    {
        '%APPID%' = s 'Thing'
    }
    NoRemove CLSID
    {
        ForceRemove {0AAAAAAA-2222-3333-4444-555555555555} = s 'Thing Class'
        {
            Programmable
            InprocServer32 = s '%MODULE%'
            {
                val ThreadingModel = s 'Apartment'
            }
            ToolboxBitmap32 = s '%MODULE%, 102'
            ProgID = s 'Thing.1'
        }
    }
}
HKLM
{
    NoRemove Software
    {
        Thing
        {
            val Quota = d '10000'
        }
    }
}
)";

class RegistryTest : public testing::Test {
protected:
    // Keys left by an earlier test in the same process would otherwise be found here.
    RegistryTest() { tree_.Clear(); }
    ~RegistryTest() override { tree_.Clear(); }

    RegistryTree& tree_ = RegistryTree::Shared();
};

TEST_F(RegistryTest, AScriptWritesAndRemovesItsKeys) {
    const std::wstring classKey = L"HKEY_CLASSES_ROOT\\CLSID\\{0AAAAAAA-2222-3333-4444-555555555555}";
    // Put below the class key before registering, so that ForceRemove has something to take away.
    tree_.AddKey(classKey + L"\\Old");
    const RegistryScript thing(script, replacements);
    thing.Register();
    EXPECT_FALSE(tree_.HasKey(classKey + L"\\Old")) << "the class key is written anew";
    EXPECT_TRUE(tree_.HasKey(classKey + L"\\Programmable"));
    EXPECT_EQ(tree_.FindText(classKey), L"Thing Class");
    EXPECT_EQ(tree_.FindText(classKey + L"\\InprocServer32"), L"C:\\o'neil 1\\Thing.so");
    // Key and value name are asked for in lower case though the script writes them in mixed case.
    EXPECT_EQ(tree_.FindText(classKey + L"\\inprocserver32", L"threadingmodel"), L"Apartment");
    EXPECT_EQ(tree_.FindText(classKey + L"\\ToolboxBitmap32"), L"C:\\o'neil 1\\Thing.so, 102");

    // A key that the script does not know keeps its parent Thing alive through Unregister, while
    // the script's own value Quota in that parent still goes.
    tree_.AddKey(L"HKEY_LOCAL_MACHINE\\Software\\Thing\\Plugin of others");
    thing.Unregister();
    EXPECT_FALSE(tree_.HasKey(classKey));
    EXPECT_FALSE(tree_.HasKey(L"HKEY_CLASSES_ROOT\\AppID\\{11111111-2222-3333-4444-555555555555}"));
    EXPECT_TRUE(tree_.HasKey(L"HKEY_CLASSES_ROOT\\CLSID"));
    EXPECT_TRUE(tree_.HasKey(L"HKEY_CLASSES_ROOT\\AppID"));
    EXPECT_TRUE(tree_.HasKey(L"HKEY_LOCAL_MACHINE\\Software\\Thing\\Plugin of others"));
    EXPECT_FALSE(tree_.Find(L"HKEY_LOCAL_MACHINE\\Software\\Thing", L"Quota"));
}

TEST_F(RegistryTest, RefusesABrokenScriptAsAWhole) {
    // Each text breaks one rule: an unknown root, a root without braces, a brace left open, a
    // quote left open, an unknown value type, a number with a letter in it, an unknown
    // replacement, and a val without a value. The constructor has to throw, so there is no script
    // left to register.
    for (const wchar_t* text :
         {L"HKXX { }", L"HKCR", L"HKCR { A ", L"HKCR { A = s 'open }", L"HKCR { A = x '1' }",
          L"HKCR { A = d '1x' }", L"HKCR { A = s '%UNKNOWN%' }", L"HKCR { val A }"}) {
        EXPECT_THROW(RegistryScript(text, replacements), _com_error) << text;
    }
}

TEST_F(RegistryTest, IsReadAsThePlatformDoes) {
    RegistryScript(script, replacements).Register();
    HKEY software = nullptr;
    HKEY key = nullptr;
    // The script writes "Software"; opening it as "SOFTWARE" shows that the functions ignore case
    // too.
    ASSERT_EQ(RegOpenKeyExW(HKEY_LOCAL_MACHINE, L"SOFTWARE", 0, KEY_READ, &software), ERROR_SUCCESS);
    ASSERT_EQ(RegOpenKeyExW(software, L"Thing", 0, KEY_READ, &key), ERROR_SUCCESS);
    DWORD type = 0;
    DWORD quota = 0;
    // On the way in the size is the room in bytes, on the way out the bytes of the value.
    DWORD size = sizeof(quota);
    EXPECT_EQ(RegQueryValueExW(key, L"Quota", nullptr, &type, reinterpret_cast<BYTE*>(&quota), &size),
              ERROR_SUCCESS);
    EXPECT_EQ(type, REG_DWORD);
    EXPECT_EQ(quota, 10000u);
    EXPECT_EQ(RegQueryValueExW(key, L"None", nullptr, &type, nullptr, &size), ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(RegOpenKeyExW(software, L"Nothing", 0, KEY_READ, &key), ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(key, nullptr);
    EXPECT_EQ(RegCloseKey(software), ERROR_SUCCESS);
    // A closed handle must be refused rather than looked up.
    EXPECT_EQ(RegQueryValueExW(software, L"Quota", nullptr, &type, nullptr, &size), ERROR_INVALID_HANDLE);

    ASSERT_EQ(
        RegOpenKeyExW(HKEY_CLASSES_ROOT, L"AppID\\{11111111-2222-3333-4444-555555555555}", 0, KEY_READ, &key),
        ERROR_SUCCESS);
    wchar_t text[6] = {};
    // "Thing" takes 5 characters and a terminator, 6 in all. The room is given as one character
    // less, so the first query fails but reports the full size, and the second query can use that
    // size as it stands.
    size = sizeof(text) - sizeof(wchar_t);
    EXPECT_EQ(RegQueryValueExW(key, nullptr, nullptr, &type, reinterpret_cast<BYTE*>(text), &size),
              ERROR_MORE_DATA);
    EXPECT_EQ(size, sizeof(text)) << "with the terminator";
    EXPECT_EQ(RegQueryValueExW(key, nullptr, nullptr, &type, reinterpret_cast<BYTE*>(text), &size),
              ERROR_SUCCESS);
    EXPECT_STREQ(text, L"Thing");
    RegCloseKey(key);
}

TEST_F(RegistryTest, TellsClassAndProgIdFromEachOther) {
    RegistryScript(script, replacements).Register();
    // The literal is written without braces; the text made from it has them, as the key name in
    // the script does.
    const CLSID classId = "0AAAAAAA-2222-3333-4444-555555555555"_guid;
    LPWSTR text = nullptr;
    ASSERT_EQ(StringFromCLSID(classId, &text), S_OK);
    EXPECT_STREQ(text, L"{0AAAAAAA-2222-3333-4444-555555555555}");
    CoTaskMemFree(text);
    ASSERT_EQ(ProgIDFromCLSID(classId, &text), S_OK);
    EXPECT_STREQ(text, L"Thing.1");
    CoTaskMemFree(text);
    // No key was written for the null id, so there is no class to name.
    EXPECT_EQ(ProgIDFromCLSID(GUID_NULL, &text), REGDB_E_CLASSNOTREG);
}

}  // namespace
