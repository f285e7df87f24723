using System.Diagnostics;
using System.Runtime.CompilerServices;

/// <summary>Whatever tests and the programs that they start keep lies in a folder of theirs, not among the files of whoever plays on this machine.</summary>
internal static class OwnFolder
{
    private const string Name = "kaln-tests-";

    [ModuleInitializer]
    internal static void Use()
    {
        var folder = Path.Combine(Path.GetTempPath(), Name + Environment.ProcessId);
        Remove(folder);
        Environment.SetEnvironmentVariable("KALN_FOLDER", Directory.CreateDirectory(folder).FullName);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Remove(folder);
        // The test runner does not always let its processes end by themselves.
        foreach (var other in Directory.GetDirectories(Path.GetTempPath(), Name + "*"))
            if (int.TryParse(Path.GetFileName(other)[Name.Length..], out var process) && !IsRunning(process)) Remove(other);
    }

    private static bool IsRunning(int id)
    {
        try
        {
            using var process = Process.GetProcessById(id);
            return true;
        }
        catch (ArgumentException) { return false; }
    }

    private static void Remove(string folder)
    {
        try { Directory.Delete(folder, true); }
        // Several clean up at once, and what belongs to somebody else stays.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}
