/*
 * Writes the sound banks and their index through Art.SoundList and reports how many events and
 * banks there are.
 */
namespace Kaln;

public sealed class SoundsCommand : Command
{
    public override string Name => "sounds";
    public override string Help => "writes the banks of sound events and their index";
    [Option("where to", "FOLDER")] public string Folder { get; set; } = Path.Combine("content", "audio");

    public override int Run()
    {
        // A relative folder counts from the root of the game, not from the current directory.
        var folder = Path.IsPathRooted(Folder) ? Folder : Path.Combine(Folders.Root, Folder);
        Art.SoundList.Write(folder);
        Console.WriteLine($"{Art.SoundList.Banks.Sum(b => b.Events.Length)} events in {Art.SoundList.Banks.Count} banks written to {folder}");
        return 0;
    }
}
