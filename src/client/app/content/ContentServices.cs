using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>
/// Chooses the content with which the game starts, and brings what a server names as newer. The built-in content serves whenever there is nothing better, or nothing that
/// can be read.
/// </summary>
public sealed class ContentServices
{
    private const string MultiConfig = "Configs/MultiConfig.json", GlobalFolder = "globalconfigs";

    private readonly string _content;
    private readonly MultiConfigDataDto _multiConfig;
    private readonly GameConfigDownloadStorage _storage;
    private readonly GameConfigUpgradeManager _upgrades;
    private readonly GameConfigPicker _picker;
    private readonly GlobalGameConfigVersionManager _globalConfigs;
    private readonly FileWebRequester _requester;
    private readonly QueuedFileDownloader _downloader;
    private PickedGameConfig? _picked;

    /// <summary>Takes what servers say about newer content.</summary>
    public ContentUpdates Updates { get; }
    public NewsfeedManager News { get; }

    /// <summary>What the server is told about the rules by which the game goes.</summary>
    public (string? GameConfig, string? MultiConfig, string? BuiltInMultiConfig) Versions => (_picked?.GameConfigVersion, _picked?.MultiConfigVersion, _multiConfig.multiConfigHash);

    /// <param name="content">The content as it came with the game.</param>
    /// <param name="folder">Where the player's files lie, relative to the data folder.</param>
    /// <param name="hosts">Without any, nothing newer comes.</param>
    public ContentServices(string content, string folder, EnvironmentData environment, IReadOnlyList<string> hosts, IKalnLogger logger, ITimeSource time)
    {
        _content = content;
        var built = ContentBuild.Prepare(content);
        _multiConfig = JsonConvert.DeserializeObject<MultiConfigDataDto>(File.ReadAllText(Path.Combine(built, MultiConfig)))!;
        (_storage, _upgrades) = (new(folder), new(new(folder)));
        _picker = new(_upgrades, new(), _multiConfig, _storage);
        _picker.RemoveOldUpgrade();
        _globalConfigs = new(
            new(environment.EnvironmentName, Path.Combine(folder, GlobalFolder), () => File.ReadAllText(Path.Combine(built, ContentBuild.GlobalConfig))), logger,
            GameConfigFileValidator.GetVersion(File.ReadAllText(Path.Combine(built, ContentBuild.GlobalConfig))), json => TryReadGlobal(json, out _));
        _requester = new(hosts);
        _downloader = new(_requester);
        Updates = new(
            _picker, _upgrades, _multiConfig, _storage, new(_requester, _storage, GameConfigDownloadUrl.GetPath),
            new(_globalConfigs, _requester, logger, GlobalConfigDownloadUrl.GetPath));
        NewsfeedPaths paths = new(folder);
        NewsfeedVersionManager versions = new(paths, logger);
        News = new(new(_downloader, _requester, versions, paths, logger), versions, paths, time);
        News.Enable();
    }

    /// <summary>A newer configuration that this version cannot read is never tried again.</summary>
    public GameContent Load()
    {
        _picked = _picker.PickGameConfig(null, multiConfigOverride: false);
        GlobalConfigDto? global = null;
        if (_globalConfigs.ShouldLoadLatestGlobalGameConfig(_globalConfigs.BuiltInHash, forceBuiltIn: false))
            _globalConfigs.LoadLatestGlobalGameConfig(json => TryReadGlobal(json, out global), forceBuiltIn: false);
        if (_picked.BundledGameConfigFilename is null)
        {
            try
            {
                return GameContent.Load(_content, _storage.PathOf(_picked.GameConfigVersion), global);
            }
            catch (Exception e) when (e is AggregateException or IOException or UnauthorizedAccessException || ServerJson.IsUnreadable(e))
            {
                QMLogger.LogWarning($"The newer configuration cannot be read, the built-in one serves: {e.GetBaseException().Message}");
                _upgrades.MarkGameConfigAsFailingToLoad();
                _picked = _picker.PickGameConfig(null, multiConfigOverride: false);
            }
        }
        return GameContent.Load(_content, null, global);
    }

    private static bool TryReadGlobal(string json, out GlobalConfigDto? global)
    {
        global = null;
        try
        {
            global = GameContent.ReadGlobal(json);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            // Whoever asks says so.
        }
        return global is not null;
    }

    /// <summary>Something is on its way.</summary>
    public bool IsBusy => _requester.IsBusy || _downloader.IsBusy;

    /// <summary>Once a frame.</summary>
    public void Update() => _downloader.Update();
}
