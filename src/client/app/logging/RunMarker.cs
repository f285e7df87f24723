using System.Diagnostics;
using System.Globalization;
using KalnCore;

namespace KalnClient;

/// <summary>Creates a file for each running game. If the file exists without its game, that game has crashed.</summary>
public static class RunMarker
{
    private static string Folder => Path.Combine(PathHelper.GetCacheDataPath(), "running");
    private static string Own => Path.Combine(Folder, $"{Environment.ProcessId}");

    /// <returns>The text about the last crash; null if there was none.</returns>
    public static string? Begin()
    {
        string? found = null;
        Try(() =>
        {
            Directory.CreateDirectory(Folder);
            foreach (var path in Directory.GetFiles(Folder))
            {
                if (path != Own && IsRunning(Path.GetFileName(path))) continue;
                found = File.ReadAllText(path);
                File.Delete(path);
            }
        });
        Note("");
        return found;
    }

    /// <summary>Stores a text for the case that this game crashes.</summary>
    public static void Note(string text) => Try(() => File.WriteAllText(Own, text));
    public static void End() => Try(() => File.Delete(Own));

    private static bool IsRunning(string name)
    {
        try
        {
            using var process = Process.GetProcessById(int.Parse(name, CultureInfo.InvariantCulture));
            using var own = Process.GetCurrentProcess();
            return process.ProcessName == own.ProcessName;
        }
        catch (Exception e) when (e is ArgumentException or FormatException or OverflowException or InvalidOperationException)
        {
            return false;
        }
    }

    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Without the file the crash can't be reported.
        }
    }
}
