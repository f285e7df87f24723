using System.Runtime.InteropServices;

namespace KalnCore;

/// <summary>Facts about a file that the system knows and the runtime does not tell.</summary>
public static class FileStatus
{
    private const int KindMask = 0xF000, Ordinary = 0x8000, PollError = 8;

    /// <summary>The runtime's own record of a file, the same on all systems but Windows. Only its beginning is declared here.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 256)]
    private struct Record
    {
        public int Flags, Mode;
        public uint Owner;
    }

    private struct PollEvent
    {
        public int File;
        public short Wanted, Found;
    }

    /// <summary>Whether a path leads to an ordinary file. Reading a pipe, for example, would wait for ever.</summary>
    public static bool IsFile(string path) => File.Exists(path) && (OperatingSystem.IsWindows() || Stat(path, out var found) == 0 && (found.Mode & KindMask) == Ordinary);

    /// <summary>Whether the file belongs to the user who runs the game.</summary>
    public static bool IsOwn(string path) => OperatingSystem.IsWindows() || LStat(path, out var found) == 0 && found.Owner == GetEUid();

    /// <summary>Whether somebody still reads the standard output. A program such as 'head' stops early, and the console does not tell.</summary>
    public static bool HasReader()
    {
        PollEvent output = new() { File = 1 };
        return OperatingSystem.IsWindows() || Poll(ref output, 1, 0, out _) != 0 || (output.Found & PollError) == 0;
    }

    [DllImport("libSystem.Native", EntryPoint = "SystemNative_Poll")]
    private static extern int Poll(ref PollEvent file, uint count, int milliseconds, out uint found);

    [DllImport("libSystem.Native", EntryPoint = "SystemNative_Stat")]
    private static extern int Stat([MarshalAs(UnmanagedType.LPUTF8Str)] string path, out Record found);

    [DllImport("libSystem.Native", EntryPoint = "SystemNative_LStat")]
    private static extern int LStat([MarshalAs(UnmanagedType.LPUTF8Str)] string path, out Record found);

    [DllImport("libSystem.Native", EntryPoint = "SystemNative_GetEUid")]
    private static extern uint GetEUid();
}
