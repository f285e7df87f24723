using System.Collections.Concurrent;
using System.Diagnostics;

namespace Kaln.Breaks;

/// <summary>A process that runs tests. It may hang or crash by what is changed; then the next one takes its place.</summary>
internal sealed class Leader(string folder, string program, int change = 0) : IDisposable
{
    /// <summary>Begins what workers answer: the programs that tests start talk as well.</summary>
    public const string Mark = "\u0001";

    public string Program => program;

    private BlockingCollection<string?> _answers = [];
    private Process? _process;

    private void Start()
    {
        var home = Path.Combine(folder, "tests", program, "bin", "Debug", "net10.0");
        var name = Path.GetFileNameWithoutExtension(Directory.GetFiles(home, "*.Tests.dll").Single());
        ProcessStartInfo start = new("dotnet", ["exec", "--runtimeconfig", $"{name}.runtimeconfig.json", "--depsfile", $"{name}.deps.json", "Breaks.dll", "work", name, $"{change}"])
        {
            WorkingDirectory = home, RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true,
        };
        start.Environment.Remove("KALN_ANEW");
        // Tests that start the game find no program, which is better than a build.
        start.Environment["KALN_BUILT"] = "1";
        // A change may ask for memory without end.
        start.Environment["DOTNET_GCHeapHardLimit"] = "0xC0000000";
        start.Environment["DOTNET_DbgEnableMiniDump"] = "0";
        BlockingCollection<string?> answers = _answers = [];
        _process = Process.Start(start)!;
        _process.OutputDataReceived += (_, line) =>
        {
            if (line.Data == null) answers.Add(null);
            else if (line.Data.StartsWith(Mark, StringComparison.Ordinal)) answers.Add(line.Data[Mark.Length..]);
        };
        _process.ErrorDataReceived += (_, line) => Said = line.Data is { Length: > 0 } said ? said : Said;
        _process.BeginOutputReadLine();
        _process.BeginErrorReadLine();
        if (Next(300_000) != "ready") throw new BreaksException($"the tests of {program} cannot be run: {Said}");
    }

    /// <summary>The last words of a process that ended.</summary>
    public string Said { get; private set; } = "";

    private string? Next(int patience) => _answers.TryTake(out var answer, patience) ? answer : null;

    /// <returns>Nothing, if the process has crashed or takes longer than it may.</returns>
    public string? Ask(string question, int patience = 600_000)
    {
        if (_process == null) Start();
        _process!.StandardInput.WriteLine(question);
        var answer = Next(patience);
        if (answer == null) Dispose();
        return answer;
    }

    public IEnumerable<string> AskAll(string question)
    {
        for (var answer = Ask(question); answer is { Length: > 0 }; answer = Next(60_000)) yield return answer;
    }

    public void Dispose()
    {
        if (_process == null) return;
        if (!_process.HasExited) _process.Kill(true);
        _process.WaitForExit();
        _process.Dispose();
        _process = null;
    }
}
