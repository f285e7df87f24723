using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Players that a developer has stored to continue with them later. They are in a folder beside that of the current player. The player can change only at the next start, because a running game has all data in memory.
/// </summary>
public sealed class KeptPlayers(string playerFolder)
{
    /// <summary>The name of the player who was replaced by another one.</summary>
    public const string Former = "the one before";

    private const string FolderName = "players", NextFolder = "next-player", State = "user_progression_local.json", Texts = "texts";

    /// <summary>The files that belong to a player. Secrets and settings belong to the device.</summary>
    private static readonly string[] _files = [State, "localbackend.json", "gameevents_local.json", "userdata_local.json", "battle_reconciliation.json"];

    /// <summary>The endings of a file and its backups. Backups are stored as well, because they would restore another player's data otherwise.</summary>
    private static readonly string[] _endings = ["", UserProgressionDataLoader.COPY_ENDING, UserProgressionDataLoader.BACKUP_ENDING];

    private readonly string _playing = SaveLoad.fullFilenameResolver.GetFullFilename(playerFolder);

    private string All => Path.Combine(_playing, FolderName);
    private string Next => Path.Combine(_playing, NextFolder);

    public IEnumerable<string> Names => Directory.Exists(All) ? Directory.GetDirectories(All).Select(it => Path.GetFileName(it)).Order(StringComparer.OrdinalIgnoreCase) : [];

    /// <param name="name">The name, to which a number is added if it is already in use.</param>
    public void Keep(LocalPlayer player, string name) => KeepIn(player, FindFree(name));

    private void KeepIn(LocalPlayer player, string folder)
    {
        player.Services.Settle();
        player.Keep();
        if (player.IsSavingFailing) throw new IOException("The player who plays now cannot be saved.");
        CopyWhole(_playing, folder);
    }

    /// <summary>Adds a player of whom there is only the saved state, for instance from a report.</summary>
    /// <param name="state">The state in the format of <see cref="SavedDataJson"/>.</param>
    public void Add(string name, string state)
    {
        var folder = FindFree(name);
        QMFileUtil.CreateOrCleanDirectory(folder);
        File.WriteAllText(Path.Combine(folder, State), state);
    }

    public void Remove(string name) => Directory.Delete(FolderOf(name), recursive: true);

    /// <summary>Chooses the player for the next start. The current player is stored first. If that fails, nothing changes.</summary>
    public void Choose(LocalPlayer player, string name)
    {
        string chosen = FolderOf(name), unfinished = Next + ".new", kept = FindFree(Former);
        if (Directory.Exists(unfinished)) Directory.Delete(unfinished, recursive: true);
        CopyWhole(chosen, unfinished);
        try { KeepIn(player, kept); }
        catch
        {
            // If the disk is full, the current player stays.
            Directory.Delete(unfinished, recursive: true);
            throw;
        }
        if (Directory.Exists(Next)) Directory.Delete(Next, recursive: true);
        Directory.Move(unfinished, Next);
        if (!name.StartsWith(Former, StringComparison.Ordinal)) return;
        // The chosen player is now the current one, so his stored copy is removed.
        Directory.Delete(chosen, recursive: true);
        Directory.Move(kept, chosen);
    }

    /// <summary>Switches to the chosen player. It has to be called before any file of the player is read.</summary>
    internal void TakeChosen()
    {
        if (!Directory.Exists(Next)) return;
        try
        {
            Copy(Next, _playing);
            // The folder is deleted last. If the change is interrupted before that, it starts again at the next start.
            Directory.Delete(Next, recursive: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogError($"The chosen player could not be taken: {e.Message}");
        }
    }

    private string FindFree(string name)
    {
        var wished = FolderOf(name);
        var free = wished;
        for (var number = 2; Directory.Exists(free); number++) free = $"{wished} {number}";
        return free;
    }

    private string FolderOf(string name)
    {
        var clean = new string([.. name.Select(letter => char.IsLetterOrDigit(letter) || letter == '-' ? letter : ' ')]).Trim();
        return Path.Combine(All, clean == "" ? "nameless" : clean);
    }

    /// <summary>Copies a folder to a free place. An incomplete copy would look like a complete player, so it gets its name only at the end.</summary>
    private static void CopyWhole(string from, string to)
    {
        try { Copy(from, to); }
        catch
        {
            Directory.Delete(to, recursive: true);
            throw;
        }
    }

    private static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in _files)
        {
            foreach (var ending in _endings) File.Delete(Path.Combine(to, file + ending));
            if (File.Exists(Path.Combine(from, file))) File.Copy(Path.Combine(from, file), Path.Combine(to, file));
        }
        if (Directory.Exists(Path.Combine(to, Texts))) Directory.Delete(Path.Combine(to, Texts), recursive: true);
        if (!Directory.Exists(Path.Combine(from, Texts))) return;
        Directory.CreateDirectory(Path.Combine(to, Texts));
        foreach (var text in Directory.GetFiles(Path.Combine(from, Texts))) File.Copy(text, Path.Combine(to, Texts, Path.GetFileName(text)));
    }
}
