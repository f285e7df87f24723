/*
 * Runs other programs and gives back what they print, with the search's own exception for
 * failures.
 */
using System.Diagnostics;

namespace Kaln.Breaks;

internal sealed class BreaksException(string message) : Exception(message);

internal static class Shell
{
    public static string Read(string program, params string[] words)
    {
        using var process = Process.Start(new ProcessStartInfo(program, words) { RedirectStandardOutput = true })!;
        // Reads before waiting, since a full pipe would block the program forever.
        var text = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode == 0 ? text : throw new BreaksException($"{program} {string.Join(' ', words)} failed:\n{text}");
    }
}
