/*
 * Turns the JSON index of the sound banks into lookup tables for events, recordings and needed
 * banks. CreateAsync reads the text, CreateFromJson parses it into the plain data classes, and the
 * constructor of WwiseSoundBanksInfo builds the tables and then splits banks and streamed files
 * into built-in and downloaded ones. The tables don't change after that, so lookups can come in
 * any order. WwiseUtils is independent of the index and finds the bank files on disk.
 */
using KalnCore;

namespace KalnClient;

#pragma warning disable CS0649 // filled from the index of the banks
/// <summary>
/// The outermost object of the JSON text. If its field stays null, CreateFromJson treats the index
/// as unreadable.
/// </summary>
public sealed class SoundBanksInfoRoot { public SoundBanksInfo? SoundBanksInfo; }

/// <summary>The list of all banks with their events and files, as the banks' tool has written it.</summary>
public sealed class SoundBanksInfo
{
    public string Platform = "";
    public int SoundbankVersion;
    public SoundBankInfo[] SoundBanks = [];
}

public sealed class SoundBankInfo
{
    public uint Id;
    public string Type = "", Language = "", Hash = "", ShortName = "", Path = "";
    /// <summary>
    /// Both lists can be null, so code that walks them puts an empty list in their place.
    /// </summary>
    public WwiseFileInfo[]? Media;
    public EventInfo[]? Events;
}

/// <summary>
/// Only Memory makes a bank the holder of a recording, on which other banks can then depend. It is
/// also the default value, so an entry that states no location counts as Memory.
/// </summary>
public enum MediaLocation { Memory = 0, OtherBank = 1, Loose = 2 }

/// <summary>A recording.</summary>
public sealed class WwiseFileInfo
{
    /// <summary>
    /// The same id can be listed by several banks. The lookup table keeps the first entry.
    /// </summary>
    public uint Id;
    public string Language = "", ShortName = "", Path = "", CachePath = "";
    /// <summary>
    /// Decides whether the file appears in the lists of streamed media. It is read independently of
    /// Location.
    /// </summary>
    public bool Streaming;
    public MediaLocation Location;
}

public sealed class EventInfo
{
    public uint Id;
    public string Name = "", DurationType = "";
    public float DurationMin, DurationMax;
    public MediaRef[]? MediaRefs;
}

/// <summary>
/// Points to a WwiseFileInfo by its id, which may be listed under a different bank than the event.
/// </summary>
public sealed class MediaRef { public uint Id; }
#pragma warning restore CS0649

/// <summary>The banks that another bank needs.</summary>
public sealed class SoundBankDependencies(uint id, string name)
{
    private readonly List<string> _dependantOnSoundBanks = [];

    public readonly uint id = id;
    public readonly string name = name;
    public IReadOnlyList<string> dependantOnSoundBanks => _dependantOnSoundBanks;

    /// <summary>
    /// A bank must not need itself: LoadBank would count it as its own user, and its count could
    /// never fall back to zero. Only direct needs are kept here; LoadBank follows further ones by
    /// calling itself.
    /// </summary>
    public void AddSoundBankDependancy(string bank)
    {
        if (bank != this.name && !_dependantOnSoundBanks.Contains(bank)) _dependantOnSoundBanks.Add(bank);
    }
}

/// <summary>The banks and files that are built into the application. All others are downloaded.</summary>
public sealed class SoundBanksInBuild
{
    /// <summary>
    /// The first list holds names of banks, the second names of events, which
    /// GetStreamedMusicInBuild turns into file ids.
    /// </summary>
    public List<string> BanksInBuild = [], StreamedMusicInBuild = [];

    public List<string> GetBanksInBuildWithDependencies(WwiseSoundBanksInfo soundBanksInfo)
    {
        // The Init bank comes first without having to be listed. If the build contains A and B,
        // and A needs C, the result is Init, A, C, B.
        List<string> banks = [WwiseUtils.InitBank];
        foreach (var bank in BanksInBuild)
        {
            banks.Add(bank);
            foreach (var needed in soundBanksInfo.GetDependencies(bank)?.dependantOnSoundBanks ?? [])
                if (!banks.Contains(needed)) banks.Add(needed);
        }
        return banks;
    }

    public List<string> GetStreamedMusicInBuild(WwiseSoundBanksInfo soundBanksInfo) => [.. StreamedMusicInBuild.SelectMany(soundBanksInfo.GetStreamedFileIdsForEvent)];
}

/// <summary>Finds the folders with sounds.</summary>
public static class WwiseUtils
{
    public const string InitBank = "Init";

    /// <summary>Returns the folder beside the program, or one above it if the program runs where it was built.</summary>
    public static string GetPlatformBasePathHardCoded()
    {
        // Walks up from the program's folder until GetDirectoryName returns null at the root: from
        // /app/bin it tries /app/bin, /app and then /. If none has the sounds, the relative path
        // below depends on the working directory and may not exist.
        for (var folder = AppContext.BaseDirectory; folder != null; folder = Path.GetDirectoryName(folder))
            if (Path.Combine(folder, "content", "audio") is var found && Directory.Exists(found)) return found;
        return Path.Combine("content", "audio");
    }

    /// <summary>Returns the path of a bank. A downloaded one is preferred, because it is newer.</summary>
    internal static string GetPathOfBank(string bank)
    {
        // Only the downloaded file is checked for existence. The built-in path is returned
        // untested, so a missing bank shows up when it is loaded.
        var file = bank + WwiseSoundBankManager.BankEnding;
        return Path.Combine(WwiseSoundBankManager.GetBanksPersistentDataPath(), file) is var fetched && File.Exists(fetched) ? fetched : Path.Combine(GetPlatformBasePathHardCoded(), file);
    }
}

/// <summary>The index of all banks, which tells the bank of an event and the other banks that it needs.</summary>
public sealed class WwiseSoundBanksInfo
{
    /// <summary>
    /// Returned instead of null, so callers can't recognise an unknown event by a null check. No
    /// user is counted under this name, and LoadBank fails for it unless the index has such a bank.
    /// </summary>
    private const string UnknownBank = "UNKNOWN BANK";

    private readonly SoundBanksInfo _soundBanksInfo;
    private readonly Dictionary<string, SoundBankDependencies> _dependencies = [];
    private readonly Dictionary<string, string> _eventToBankMap = [];
    private readonly Dictionary<uint, WwiseFileInfo> _mediaIdToFileInfoMap = [];

    public IReadOnlyList<string> allSoundBanks { get; }
    public IReadOnlyList<string> soundBanksInBuild { get; }
    public IReadOnlyList<string> dlcSoundBanks { get; }
    public IReadOnlyList<string> allStreamedMedia { get; }
    public IReadOnlyList<string> streamedMediaInBuild { get; }
    public IReadOnlyList<string> dlcStreamedMedia { get; }

    public WwiseSoundBanksInfo(SoundBanksInfo soundBanksInfo, SoundBanksInBuild inBuild)
    {
        _soundBanksInfo = soundBanksInfo;
        // Has to run before the lists of the build are made, because these read the tables that it
        // fills. The raw data must already be set.
        GenerateDependencies();
        (soundBanksInBuild, streamedMediaInBuild) = (inBuild.GetBanksInBuildWithDependencies(this), inBuild.GetStreamedMusicInBuild(this));
        allSoundBanks = [.. soundBanksInfo.SoundBanks.Select(bank => bank.ShortName)];
        // Taken from the table and not from the banks, so that each id appears once. The ids are
        // text, like those in streamedMediaInBuild, with which they are compared.
        allStreamedMedia = [.. _mediaIdToFileInfoMap.Values.Where(file => file.Streaming).Select(file => $"{file.Id}")];
        // With the banks Init, Menu and Ocean, of which Init and Menu are in the build, only Ocean
        // is left for download.
        dlcSoundBanks = [.. allSoundBanks.Where(bank => !soundBanksInBuild.Contains(bank))];
        dlcStreamedMedia = [.. allStreamedMedia.Where(media => !streamedMediaInBuild.Contains(media))];
    }

    /// <param name="onDone">Called in a later frame with the index, or with null if it can't be read.</param>
    public static void CreateAsync(SoundBanksInBuild soundBanksInBuild, Action<WwiseSoundBanksInfo?> onDone) =>
        StreamingAssetsLoad.LoadAsync(Path.GetFullPath(GetSoundBanksInfoPath()), json => onDone(CreateFromJson(json, soundBanksInBuild)));

    public static string GetSoundBanksInfoPath()
    {
        var path = Path.Combine(WwiseUtils.GetPlatformBasePathHardCoded(), "SoundbanksInfo.json");
        Log($"[Wwise] Looking for SoundbanksInfo.json at: {path}", LogLevel.Info);
        return path;
    }

    public static WwiseSoundBanksInfo? CreateFromJson(string json, SoundBanksInBuild soundBanksInBuild)
    {
        // Stays null if parsing throws or if the text has no bank data, so both cases end in the
        // same null result. The tables are built outside the try block, and exceptions from there
        // reach the caller.
        SoundBanksInfo? info = null;
        try
        {
            info = Json.DeserializeObject<SoundBanksInfoRoot>(json, "SoundbanksInfo.json")?.SoundBanksInfo;
        }
        catch (Exception e)
        {
            Log($"[Wwise] Exception: {e.Message}. Failed to parse json object:\r\n{json}", LogLevel.Error);
        }
        if (info == null)
        {
            Log("[Wwise] Loading SoundbanksInfo.json failed", LogLevel.Error);
            return null;
        }
        Log("[Wwise] Successfully loaded SoundbanksInfo.json", LogLevel.Info);
        return new(info, soundBanksInBuild);
    }

    public SoundBanksInfo GetRawData() => _soundBanksInfo;
    public int GetSoundbankVersion() => _soundBanksInfo.SoundbankVersion;

    public SoundBankDependencies? GetDependencies(string bankName)
    {
        // A known bank without needs gives an object with an empty list, so null only means that
        // the bank is unknown.
        if (_dependencies.TryGetValue(bankName, out var found)) return found;
        QMLogger.LogError($"Tried to get dependencies for a sound bank that WwiseSoundBanksInfo does not know about! : {bankName}");
        return null;
    }

    public string GetBankForEvent(string eventName)
    {
        if (_eventToBankMap.TryGetValue(eventName, out var bank)) return bank;
        Log($"Failed to get bank for event: {eventName}", LogLevel.Error);
        return UnknownBank;
    }

    /// <summary>Returns the path of a bank or a recording, relative to the folder with all sounds.</summary>
    public string? GetPathForFilename(string fileName)
    {
        var paths = Path.GetExtension(fileName) switch
        {
            WwiseSoundBankManager.BankEnding => _soundBanksInfo.SoundBanks.Select(bank => bank.Path),
            WwiseSoundBankManager.MediaEnding => _soundBanksInfo.SoundBanks.SelectMany(bank => bank.Media ?? []).Select(file => file.Path),
            _ => [],
        };
        // The comparison is case-sensitive, and the first match in the order of the index wins.
        // The result is null for other endings and for names that no path ends with.
        return paths.FirstOrDefault(path => !string.IsNullOrEmpty(path) && path.EndsWith(fileName, StringComparison.Ordinal));
    }

    public List<string> GetStreamedFileIdsForEvent(string eventName)
    {
        // Looks at all banks with an event of this name, while _eventToBankMap knows only the
        // first. Recordings that aren't streamed are left out, and an id is repeated if it is
        // referenced repeatedly.
        List<string> ids = [];
        foreach (var (bank, media) in from bank in _soundBanksInfo.SoundBanks from it in bank.Events ?? [] where it.Name == eventName from media in it.MediaRefs ?? [] select (bank, media))
        {
            if (!_mediaIdToFileInfoMap.TryGetValue(media.Id, out var file))
            {
                // This is only logged, because an exception would leave the whole game without sound.
                Log($"[Wwise] Event {eventName} of bank {bank.ShortName} plays media {media.Id}, which no bank knows", LogLevel.Error);
            }
            else if (file.Streaming) ids.Add($"{media.Id}");
        }
        return ids;
    }

    /// <summary>A bank needs the banks with the recordings that its events play.</summary>
    private void GenerateDependencies()
    {
        // Maps a recording to the first bank that holds it in memory. This has to be complete
        // before the second loop, because an event can play a recording of a bank that comes later
        // in the list.
        Dictionary<uint, string> holders = [];
        foreach (var bank in _soundBanksInfo.SoundBanks)
            foreach (var file in bank.Media ?? [])
            {
                if (file.Location == MediaLocation.Memory) holders.TryAdd(file.Id, bank.ShortName);
                _mediaIdToFileInfoMap.TryAdd(file.Id, file);
            }
        foreach (var bank in _soundBanksInfo.SoundBanks)
        {
            SoundBankDependencies needed = new(bank.Id, bank.ShortName);
            // A later bank with the same name replaces the earlier entry.
            _dependencies[bank.ShortName] = needed;
            foreach (var it in bank.Events ?? [])
            {
                // The first bank with the event keeps it. The needs of the second bank are still
                // recorded below, so that it can be loaded by its own name.
                if (!_eventToBankMap.TryAdd(it.Name, bank.ShortName))
                    Log($"[Wwise] Duplicate event name: {it.Name}, in (at least) banks: {_eventToBankMap[it.Name]} + {bank.ShortName}", LogLevel.Error);
                // If bank A has an event that plays recording 7, and B holds 7 in memory, A needs
                // B. Recordings that no bank holds in memory add nothing.
                foreach (var media in it.MediaRefs ?? [])
                    if (holders.TryGetValue(media.Id, out var holder)) needed.AddSoundBankDependancy(holder);
            }
        }
        Log($"[Wwise] generated dependencies for {_dependencies.Count} soundbanks", LogLevel.Info);
    }

    private static void Log(string message, LogLevel level) => KalnViewLogger.Log(message, LogTopic.Audio, level);
}
