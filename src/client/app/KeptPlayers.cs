using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Players whom a developer has set aside, to go on with them later. They lie in a folder beside the one who plays. Only a start can change who that is, since a running game
/// holds everything.
/// </summary>
public sealed class KeptPlayers(string playerFolder)
{
    /// <summary>Whoever played before another one was chosen.</summary>
    public const string Former = "the one before";

    private const string FolderName = "players", NextFolder = "next-player", State = "user_progression_local.json", Texts = "texts";

    /// <summary>What tells one player from another. Secrets and settings belong to the device.</summary>
    private static readonly string[] _files = [State, "localbackend.json", "gameevents_local.json", "userdata_local.json", "battle_reconciliation.json"];

    /// <summary>Copies that step in when a file is damaged must not bring back somebody else.</summary>
    private static readonly string[] _endings = ["", UserProgressionDataLoader.COPY_ENDING, UserProgressionDataLoader.BACKUP_ENDING];

    private readonly string _playing = SaveLoad.fullFilenameResolver.GetFullFilename(playerFolder);

    private string All => Path.Combine(_playing, FolderName);
    private string Next => Path.Combine(_playing, NextFolder);

    public IEnumerable<string> Names => Directory.Exists(All) ? Directory.GetDirectories(All).Select(it => Path.GetFileName(it)).Order(StringComparer.OrdinalIgnoreCase) : [];

    /// <param name="name">With a number behind it if somebody has it already.</param>
    public void Keep(LocalPlayer player, string name) => KeepIn(player, FindFree(name));

    private void KeepIn(LocalPlayer player, string folder)
    {
        player.Services.Settle();
        player.Keep();
        if (player.IsSavingFailing) throw new IOException("The player who plays now cannot be saved.");
        CopyWhole(_playing, folder);
    }

    /// <summary>Somebody of whom there is only the saved state, such as from a report.</summary>
    /// <param name="state">As <see cref="SavedDataJson"/> writes it.</param>
    public void Add(string name, string state)
    {
        var folder = FindFree(name);
        QMFileUtil.CreateOrCleanDirectory(folder);
        File.WriteAllText(Path.Combine(folder, State), state);
    }

    public void Remove(string name) => Directory.Delete(FolderOf(name), recursive: true);

    /// <summary>The next start goes on with that player. Whoever plays now is kept, or else nothing changes.</summary>
    public void Choose(LocalPlayer player, string name)
    {
        string chosen = FolderOf(name), unfinished = Next + ".new", kept = FindFree(Former);
        if (Directory.Exists(unfinished)) Directory.Delete(unfinished, recursive: true);
        CopyWhole(chosen, unfinished);
        try { KeepIn(player, kept); }
        catch
        {
            // On a full disk nobody takes the player's place.
            Directory.Delete(unfinished, recursive: true);
            throw;
        }
        if (Directory.Exists(Next)) Directory.Delete(Next, recursive: true);
        Directory.Move(unfinished, Next);
        if (!name.StartsWith(Former, StringComparison.Ordinal)) return;
        // Who plays again needs no place any more; all others lose none.
        Directory.Delete(chosen, recursive: true);
        Directory.Move(kept, chosen);
    }

    /// <summary>To be called before anything of the player is read.</summary>
    internal void TakeChosen()
    {
        if (!Directory.Exists(Next)) return;
        try
        {
            Copy(Next, _playing);
            // Whoever is interrupted before begins again.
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

    /// <summary>To where nobody is yet. Half a player would be taken for a whole one.</summary>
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
