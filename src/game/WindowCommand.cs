using Draw;

namespace Kaln;

/// <summary>A command that shows something in a window, or writes its picture without a display.</summary>
public abstract class WindowCommand : Command
{
    [Option("writes the picture as a PNG file and ends; needs no display", "FILE")] public string? Capture { get; set; }
    [Option("the frame that --capture writes, each 1/30 second long", "N", Max = 100_000)] public int Frames { get; set; } = 30;
    [Option("size of the window or picture in pixels", "WxH")] public Size Size { get; set; } = new(540, 960);

    /// <summary>Called once the window is open.</summary>
    protected abstract IPicture Open();

    public override int Run()
    {
        if (Capture is not null && !Capture.EndsWith(".png", StringComparison.OrdinalIgnoreCase)) throw new CommandException($"--capture writes PNG files: {Path.ChangeExtension(Capture, ".png")}");
        Ui.Fonts = Path.Combine(Folders.Content, "fonts");
        using var screen = Screen.Prepare(Capture is null ? null : Size);
        try { Window.Show("Kaln", Size.Width, Size.Height, Open, Capture is null ? null : new(Capture, Frames)); }
        catch (WindowException e) { throw new CommandException(e.Message); }
        return 0;
    }
}

public sealed class TitleCommand : WindowCommand
{
    public override string Name => "";
    public override string Help => "opens the game";
    protected override IPicture Open() => new TitlePicture();
}
