using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Players that a developer has stored to continue with them later. They are in a folder beside that of the current player. The player can change only at the next start, because a running game has all data in memory. No file is deleted before its owner is complete in another place.
/// </summary>
public sealed class KeptPlayers(string playerFolder)
{
    /// <summary>The name of the player who was replaced by another one.</summary>
    public const string Former = "the one before";

    private const string State = "user_progression_local.json", Texts = "texts", StoredAs = "stored as.txt";

    /// <summary>The files that belong to a player. Secrets and settings belong to the device.</summary>
    private static readonly string[] _files = [State, "localbackend.json", "gameevents_local.json", "userdata_local.json", "battle_reconciliation.json"];

    /// <summary>The endings of a file and its backups. Backups would restore another player's data.</summary>
    private static readonly string[] _endings = ["", UserProgressionDataLoader.COPY_ENDING, UserProgressionDataLoader.BACKUP_ENDING, AtomicFile.TemporaryEnding];

    private static IEnumerable<string> AllFiles => _files.SelectMany(static file => _endings.Select(ending => file + ending));

    private readonly string _playing = SaveLoad.fullFilenameResolver.GetFullFilename(playerFolder);

    private string All => Path.Combine(_playing, "players");

    // The folders of a change, in the order in which they are used. Each gets its name in one step, so that a change that was interrupted can go on.
    private string Copied => Path.Combine(_playing, "copied-player");
    private string Dropped => Path.Combine(_playing, "dropped-player");
    private string Next => Path.Combine(_playing, "next-player");
    private string Leaving => Path.Combine(_playing, "leaving-player");
    private string Arriving => Path.Combine(_playing, "arriving-player");

    public IEnumerable<string> Names => Directory.Exists(All) ? Directory.GetDirectories(All).Select(it => Path.GetFileName(it)).Order(StringComparer.OrdinalIgnoreCase) : [];

    /// <param name="name">The name, to which a number is added if it is already in use.</param>
    public void Keep(LocalPlayer player, string name)
    {
        Save(player);
        Store(name, () => Copy(_playing));
    }

    /// <summary>Adds a player of whom there is only the saved state, for instance from a report.</summary>
    /// <param name="state">The state in the format of <see cref="SavedDataJson"/>.</param>
    public void Add(string name, string state) => Store(name, () => File.WriteAllText(Path.Combine(Copied, State), state));

    public void Remove(string name) => Directory.Delete(FolderOf(name), recursive: true);

    /// <summary>Chooses the player for the next start, which also stores the current player. If this fails, for instance because the disk is full, nothing changes.</summary>
    public void Choose(LocalPlayer player, string name)
    {
        Save(player);
        // The change itself must not need any space.
        Directory.CreateDirectory(Leaving);
        Prepare(() =>
        {
            Copy(FolderOf(name));
            File.WriteAllText(Path.Combine(Copied, StoredAs), Path.GetFileName(FolderOf(name)));
        });
        // Somebody else who was chosen before is still stored.
        if (Directory.Exists(Dropped)) Directory.Delete(Dropped, recursive: true);
        if (Directory.Exists(Next))
        {
            AtomicFile.Move(Next, Dropped);
            Directory.Delete(Dropped, recursive: true);
        }
        AtomicFile.Move(Copied, Next);
    }

    /// <summary>Switches to the chosen player. It has to be called before any file of the player is read.</summary>
    /// <exception cref="IOException">The files of two players are mixed. The next start goes on with the change.</exception>
    internal void TakeChosen()
    {
        if (Directory.Exists(Next) && !TryLeave()) return;
        if (!Directory.Exists(Arriving)) return;
        MoveFiles(Arriving, _playing);
        var storedAs = Path.Combine(Arriving, StoredAs);
        // The file itself may be missing.
        if (_endings.Any(ending => File.Exists(Path.Combine(Leaving, State + ending))))
        {
            // Two players who take turns need no further names.
            var place = File.Exists(storedAs) && File.ReadAllText(storedAs) is var name && name.StartsWith(Former, StringComparison.Ordinal) ? FolderOf(name) : FindFree(Former);
            if (Directory.Exists(place)) Directory.Delete(place, recursive: true);
            Directory.CreateDirectory(All);
            AtomicFile.Move(Leaving, place);
        }
        Directory.Delete(Arriving, recursive: true);
    }

    /// <returns>False if the current player stays.</returns>
    private bool TryLeave()
    {
        try
        {
            Directory.CreateDirectory(Leaving);
            MoveFiles(_playing, Leaving);
            AtomicFile.Move(Next, Arriving);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogError($"The chosen player could not be taken: {e.Message}");
            MoveFiles(Leaving, _playing);
            return false;
        }
    }

    private static void Save(LocalPlayer player)
    {
        player.Services.Settle();
        player.Keep();
        if (player.IsSavingFailing) throw new IOException("The player who plays now cannot be saved.");
    }

    /// <param name="write">Writes the player's files to <see cref="Copied"/>.</param>
    private void Store(string name, Action write) => Prepare(() =>
    {
        write();
        Directory.CreateDirectory(All);
        AtomicFile.Move(Copied, FindFree(name));
    });

    private void Prepare(Action write)
    {
        QMFileUtil.CreateOrCleanDirectory(Copied);
        try { write(); }
        catch
        {
            Directory.Delete(Copied, recursive: true);
            throw;
        }
    }

    private string FindFree(string name)
    {
        var wished = FolderOf(name);
        var free = wished;
        for (var number = 2; Path.Exists(free); number++) free = $"{wished} {number}";
        return free;
    }

    private string FolderOf(string name)
    {
        var clean = new string([.. name.Select(letter => char.IsLetterOrDigit(letter) || letter == '-' ? letter : ' ')]).Trim();
        return Path.Combine(All, clean == "" ? "nameless" : clean);
    }

    private void Copy(string from)
    {
        foreach (var file in AllFiles)
            if (File.Exists(Path.Combine(from, file))) AtomicFile.Copy(Path.Combine(from, file), Path.Combine(Copied, file));
        if (!Directory.Exists(Path.Combine(from, Texts))) return;
        Directory.CreateDirectory(Path.Combine(Copied, Texts));
        foreach (var text in Directory.GetFiles(Path.Combine(from, Texts))) AtomicFile.Copy(text, Path.Combine(Copied, Texts, Path.GetFileName(text)));
    }

    private static void MoveFiles(string from, string to)
    {
        foreach (var name in AllFiles.Append(Texts))
            if (Path.Exists(Path.Combine(from, name))) AtomicFile.Move(Path.Combine(from, name), Path.Combine(to, name));
    }
}
