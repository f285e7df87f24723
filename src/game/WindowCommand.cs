using Draw;
using Engine;
using KalnCore;

namespace Kaln;

/// <summary>A command that shows something in a window, or writes its picture without a display.</summary>
public abstract class WindowCommand : Command
{
    [Option("writes the picture as a PNG file and ends; needs no display", "FILE")] public string? Capture { get; set; }
    [Option("the frame that --capture writes, each 1/30 second long", "N", Max = 100_000)] public int Frames { get; set; } = 30;
    [Option("size of the window or picture in pixels", "WxH")] public Size Size { get; set; } = new(540, 960);

    /// <summary>Fills the world with what is shown, before the window opens.</summary>
    protected abstract void Open(World world);

    public override int Run()
    {
        if (Capture is not null && !Capture.EndsWith(".png", StringComparison.OrdinalIgnoreCase)) throw new CommandException($"--capture writes PNG files: {Path.ChangeExtension(Capture, ".png")}");
        using var screen = Screen.Prepare(Capture is null ? null : Size);
        using var world = new World(new(Size.Width, Size.Height));
        Texture? picture = null;
        if (Capture is null) Preferences.KeepIn(Path.Combine(PathHelper.GetPersistentDataPath(), "preferences.json"));
        else world.FrameEnded += () =>
        {
            if (Clock.Frame < Frames) return;
            picture = Display.Capture();
            world.Quit();
        };
        Open(world);
        int status;
        try { status = Window.Run(world, "Kaln", Capture is null ? 0 : 1 / 30f); }
        catch (WindowException e) { throw new CommandException(e.Message); }
        if (Capture is null) return status;
        if (picture is null) throw new CommandException("the program ended before the picture was drawn");
        File.WriteAllBytes(Capture, picture.Encode());
        return status;
    }
}

public sealed class TitleCommand : WindowCommand
{
    public override string Name => "";
    public override string Help => "opens the game";
    protected override void Open(World world)
    {
        Art.TitleArt.Build();
        world.FrameEnded += () => { if (Devices.KeyPressed(Key.Escape)) world.Quit(); };
    }
}
