using System.Diagnostics;
using System.Globalization;
using KalnCore;

namespace KalnClient;

/// <summary>A file for each game that runs. One that lies there without its game belongs to a game that broke down, which could not tell anybody.</summary>
public static class RunMarker
{
    private static string Folder => Path.Combine(PathHelper.GetCacheDataPath(), "running");
    private static string Own => Path.Combine(Folder, $"{Environment.ProcessId}");

    /// <returns>What is known of the game that broke down last; none if all were closed.</returns>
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

    /// <summary>The next game finds it if this one breaks down.</summary>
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
            // Then nobody learns of it.
        }
    }
}
