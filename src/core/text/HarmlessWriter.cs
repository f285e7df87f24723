using System.Text;

namespace KalnCore;

/// <summary>Writes messages for people. When nobody can read them any more, because the terminal was closed or the disk is full, they are lost and the program goes on.</summary>
public sealed class HarmlessWriter(TextWriter inner) : TextWriter
{
    /// <summary>The first failure to write, if any.</summary>
    public Exception? Fault { get; private set; }

    public override Encoding Encoding => inner.Encoding;

    /// <summary>Replaces the writers of the console, so that a failure to write can't end the program.</summary>
    /// <returns>The writer behind the standard output, where a command's results go.</returns>
    public static HarmlessWriter Protect()
    {
        HarmlessWriter output = new(Console.Out);
        Console.SetOut(output);
        Console.SetError(new HarmlessWriter(Console.Error));
        return output;
    }

    public override void Write(char value) => Try(() => inner.Write(value));
    public override void Write(char[] buffer, int index, int count) => Try(() => inner.Write(buffer, index, count));
    public override void Write(string? value) => Try(() => inner.Write(value));
    public override void WriteLine(string? value) => Try(() => inner.WriteLine(value));
    public override void Flush() => Try(inner.Flush);

    private void Try(Action write)
    {
        try { write(); }
        catch (Exception e) { Fault ??= e; }
    }
}
