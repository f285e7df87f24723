using System.Text;

namespace KalnCore;

/// <summary>For what people read. Where nobody can read it any more, as the terminal has been closed or the disk is full, it is lost, and the program goes on.</summary>
public sealed class HarmlessWriter(TextWriter inner) : TextWriter
{
    /// <summary>Why something was lost for the first time.</summary>
    public Exception? Fault { get; private set; }

    public override Encoding Encoding => inner.Encoding;

    /// <summary>Whatever the program writes to the console from now on.</summary>
    /// <returns>For its results.</returns>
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
