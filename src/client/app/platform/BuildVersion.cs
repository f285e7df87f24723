/*
 * Holds four version numbers as given; nothing here checks or compares them.
 */
namespace KalnClient;

public readonly struct BuildVersion(int major, int minor, int patch, int code)
{
    public readonly int Major = major;
    public readonly int Minor = minor;
    public readonly int Patch = patch;
    public readonly int Code = code;
}
