using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Content as it was chosen and read.</summary>
/// <param name="GlobalHash">None for the global configuration that came with the game.</param>
/// <param name="IsFallback">Serves since a newer one could not be read.</param>
/// <param name="Packages">The folder of newer packages; none when those that came with the game count.</param>
public sealed record LoadedGameConfig(PickedGameConfig Picked, string? GlobalHash, string? Packages, GameContent Content, bool IsFallback);

/// <summary>
/// Chooses the content by which the game goes, and brings what a server names as newer. The built-in content serves whenever there is nothing better, or nothing that
/// can be read.
/// </summary>
public sealed class ContentServices
{
    private const int LatestTimeoutMs = 8000;
    private const string GlobalFolder = "globalconfigs", Chosen = "gameconfig_state.json", FirstLoad = "Globals.Init.LoadGameConfigWithFallback";

    private readonly string _content, _built;
    private readonly IKalnLogger _logger;
    private readonly BundledGameConfigLoader _bundled;
    private readonly MultiConfigDataDto _multiConfig;
    private readonly GameConfigDownloadStorage _storage;
    private readonly GameConfigUpgradeManager _upgrades;
    private readonly GameConfigPicker _picker;
    private readonly GlobalGameConfigVersionManager _globalConfigs;
    private readonly FileWebRequester _requester;
    private readonly QueuedFileDownloader _downloader;
    private LoadedGameConfig? _inUse, _before;
    private (PickedGameConfig Picked, string? GlobalHash, string? Packages) _wanted;
    private Task<LoadedGameConfig>? _reading;
    private bool _hasFailed;

    /// <summary>Takes what servers say about newer content.</summary>
    public ContentUpdates Updates { get; }
    public NewsfeedManager News { get; }

    /// <summary>There may be something newer than what came with the game.</summary>
    public bool HasHosts { get; }
    public ContentPackages Packages { get; }

    /// <summary>What is newer has to show that the game works with it.</summary>
    public ContentTrials Trials { get; }

    /// <summary>Developers may want other rules than those that the server names.</summary>
    public Settings Settings { get; } = Settings.OfThisBuild();

    /// <summary>The player's state was made by rules that this start does not go by any more: they were for another build, or cannot be read.</summary>
    public bool HasLeftRules { get; private set; }

    /// <summary>The rules in use are a developer's choice.</summary>
    public bool IsGameConfigOverridden => _inUse?.Picked.GameConfigOverride == true;
    public bool IsMultiConfigOverridden => _inUse?.Picked.MultiConfigOverride == true;

    /// <summary>The game changes over to other rules as soon as nothing is shown that the old ones have made.</summary>
    public bool HasNewerRules { get; private set; }

    /// <summary>What the server is told about the rules by which the game goes.</summary>
    public ContentVersions Versions =>
        new(_inUse?.Picked.GameConfigVersion, _inUse?.Picked.MultiConfigVersion, _inUse?.GlobalHash ?? _globalConfigs.BuiltInHash, _multiConfig.multiConfigHash);

    /// <param name="content">The content as it came with the game.</param>
    /// <param name="folder">Where the player's files lie, relative to the data folder.</param>
    /// <param name="hosts">Without any, nothing newer comes.</param>
    public ContentServices(string content, string folder, EnvironmentData environment, IReadOnlyList<string> hosts, IKalnLogger logger, ITimeSource time)
    {
        (_content, _logger, HasHosts) = (content, logger, hosts.Count > 0);
        var built = _built = ContentBuild.Prepare(content);
        _bundled = new(built);
        _multiConfig = _bundled.LoadMultiConfig();
        (_storage, _upgrades) = (new(folder), new(new(folder)));
        if (Settings.IsFeatureToggleEnabled(FeatureToggle.ClearDlcOnAppStart))
        {
            _upgrades.Clear();
            _storage.DeleteAll();
            ContentPackages.DeleteAll(folder);
        }
        var chosen = NetworkFile.Read<GameConfigProgressionData>(Path.Combine(folder, Chosen)) ?? new();
        _picker = new(_upgrades, chosen, _multiConfig, _storage, _bundled);
        HasLeftRules = _picker.RemoveOldUpgrade();
        if (HasLeftRules) QMLogger.LogDebug("Had old client game config upgrade. Clearing dynamic data");
        Settings.RemoveInvalidGameConfigOverride(_multiConfig);
        _globalConfigs = new(
            new(environment.EnvironmentName, Path.Combine(folder, GlobalFolder), () => File.ReadAllText(Path.Combine(built, ContentBuild.GlobalConfig))), logger,
            GameConfigFileValidator.GetVersion(File.ReadAllText(Path.Combine(built, ContentBuild.GlobalConfig))), json => TryReadGlobal(json, out _));
        _requester = new(hosts);
        _downloader = new(_requester);
        LoadingTimeLogger.BeginLoad("Globals.LoadBundleManifest");
        Packages = new(built, folder, _requester, _downloader) { BackgroundDownloadsAllowed = !Settings.IsFeatureToggleEnabled(FeatureToggle.DisableAssetBundleBackgroundDownload) };
        LoadingTimeLogger.EndLoad("Globals.LoadBundleManifest");
        Updates = new(
            _picker, _upgrades, _multiConfig, _storage, new(_downloader, _storage, GameConfigDownloadUrl.GetPath),
            new(_globalConfigs, _downloader, logger, GlobalConfigDownloadUrl.GetPath), Packages, Keep);
        NewsfeedPaths paths = new(folder);
        NewsfeedVersionManager versions = new(paths, logger);
        News = new(new(_downloader, _requester, versions, paths, logger), versions, paths, time);
        Trials = new($"{typeof(ContentServices).Module.ModuleVersionId} {typeof(ContentBuild).Module.ModuleVersionId} {_multiConfig.multiConfigHash} {Packages.BuiltInVersion}", folder);
        LoadingTimeLogger.BeginLoad("Startup.PrepareSound");
        Packages.PlaceSounds();
        LoadingTimeLogger.EndLoad("Startup.PrepareSound");
        Packages.DeleteOld(Trials.Good.Packages);
        // What was named last may wait for its packages.
        _storage.DeleteAllBut(_upgrades.Upgrade.toGameConfigVersion, Trials.Good.Game, chosen.gameConfigVersion);
        Updates.onChanged += ReadNewer;
        Packages.onChanged += Updates.HandlePackagesChanged;

        void Keep(GameConfigStateDto state)
        {
            (chosen.multiHashVersion, chosen.gameConfigVersion, chosen.variations) = (state.multiHashVersion, state.gameConfigVersion, state.variations);
            NetworkFile.Write(Path.Combine(folder, Chosen), ServerJson.ToText(chosen));
        }
    }

    /// <summary>Experiments whose rules came with the game.</summary>
    public IEnumerable<string> Variations => _multiConfig.gameConfigs.SelectMany(it => it.variations).Distinct();

    /// <summary>For the start. A newer configuration that this version cannot read is never tried again.</summary>
    public GameContent Load()
    {
        while (true)
        {
            var read = Choose();
            // Whatever happens from here on, the next start knows of it.
            Trials.Begin(ToChoice(_wanted), isStart: true);
            try
            {
                var loaded = Use(read());
                QMLogger.LogDebug($"LoadGameConfig: {loaded.Picked.GameConfigVersion} {FirstLoad}");
                if (loaded.IsFallback) QMLogger.LogDebug($"LoadGameConfig - Clearing dynamic data: {FirstLoad}");
                return loaded.Content;
            }
            catch (Exception e) when (TryGiveUp(e))
            {
                // The next choice is another one.
            }
        }
    }

    /// <summary>
    /// What a start would choose now, if that is not what the game goes by already. It is read beside the game, so that nobody waits for it: until then there is none. Whoever
    /// takes it goes by it from then on.
    /// </summary>
    /// <exception cref="IOException">Not even the content that came with the game can be read any more, or one of the others that <see cref="Load"/> has.</exception>
    public LoadedGameConfig? TakeNewer()
    {
        if (_reading is not { IsCompleted: true } read) return null;
        _reading = null;
        try
        {
            var (newer, before) = (read.GetAwaiter().GetResult(), _inUse);
            Trials.Begin(ToChoice(_wanted), isStart: false);
            Use(newer);
            _before = before;
            return newer;
        }
        catch (Exception e) when (TryGiveUp(e))
        {
            ReadNewer();
            return null;
        }
    }

    /// <summary>The player is in the game: what it goes by is good.</summary>
    public void MarkAsGood()
    {
        _before = null;
        Trials.Succeed();
    }

    /// <summary>The game could not change over to what <see cref="TakeNewer"/> has given.</summary>
    /// <returns>What it went by before.</returns>
    public LoadedGameConfig? GoBack()
    {
        if (_before is not { } before || _inUse is not { } failing) return null;
        Trials.Fail(ToChoice((failing.Picked, failing.GlobalHash, failing.Packages)));
        (_inUse, _before) = (before, null);
        return before;
    }

    /// <summary>Something else may count now.</summary>
    public void ReadNewer()
    {
        if (_inUse is null) return;
        HasNewerRules = _picker.ShouldLoadNewGameConfig(_inUse.Picked.MultiConfigVersion, _inUse.Picked.GameConfigVersion, Settings.GetGameConfigOverride(), Settings.IsMultiConfigOverrideEnabled());
        var inUse = (_inUse.Picked, _inUse.GlobalHash, _inUse.Packages);
        var before = _reading is null ? inUse : _wanted;
        var read = Choose();
        if (_wanted == before) return;
        _reading = _wanted == inUse ? null : Task.Run(read);
    }

    private LoadedGameConfig Use(LoadedGameConfig read)
    {
        _hasFailed = HasNewerRules = false;
        _inUse = read;
        // What came with the game was checked before it went out.
        if (BuildSettings.Current.gameConfigValidation && read.Picked.BundledGameConfigFilename is null) new GameConfigIntegrityValidator(read.Content.Config, read.Picked.GameConfigVersion, _logger).Validate();
        // The rules could be read, but not with them.
        if (read.Packages is null && _wanted.Packages is { } packages && packages == Packages.ActiveFolder) Packages.MarkAsFailing();
        return read;
    }

    private static ContentChoice ToChoice((PickedGameConfig Picked, string? GlobalHash, string? Packages) it) =>
        new(it.Picked.BundledGameConfigFilename is null ? it.Picked.GameConfigVersion : null, it.Picked.BundledGameConfigFilename is null ? it.Picked.MultiConfigVersion : null, it.GlobalHash,
            Path.GetFileName(it.Packages));

    private Func<LoadedGameConfig> Choose()
    {
        QMLogger.LogDebug("Globals.Init - Starting loading of the GAME config");
        var picked = _picker.PickGameConfig(Settings.GetGameConfigOverride(), Settings.IsMultiConfigOverrideEnabled());
        GlobalConfigDto? global = null;
        QMLogger.LogDebug("Globals.Init - Starting loading of the GLOBAL config");
        if (_globalConfigs.ShouldLoadLatestGlobalGameConfig(_globalConfigs.BuiltInHash, forceBuiltIn: false))
            _globalConfigs.LoadLatestGlobalGameConfig(json => TryReadGlobal(json, out global), forceBuiltIn: false);
        var (globalHash, packages, isFallback) = (_globalConfigs.LatestHash, Packages.ActiveFolder, _hasFailed);
        if (Trials.IsFailing(ToChoice((picked, globalHash, packages))))
        {
            (picked, globalHash, packages) = GetLastGood();
            global = null;
            if (globalHash is not null && _globalConfigs.Load(globalHash) is { } text) TryReadGlobal(text, out global);
        }
        _wanted = (picked, globalHash, packages);
        return Read;

        LoadedGameConfig Read()
        {
            var isBuiltIn = picked.BundledGameConfigFilename is not null;
            var isChanged = !isBuiltIn && !GameConfigFileValidator.IsValid(_picker.LoadGameConfigJson(picked), picked.GameConfigVersion);
            if (isChanged)
            {
                var fault = $"Invalid game config, md5 of json does not match expected gameConfigVersion-string: {picked.GameConfigVersion}";
                // Developers may have written in it.
                if (!Settings.AllowCheatMode) throw new InvalidDataException(fault);
                QMLogger.LogError(fault);
            }
            // The usual one lies with the packages.
            var config = !isBuiltIn ? _storage.PathOf(picked.GameConfigVersion) : picked.BundledGameConfigFilename == Path.GetFileName(ContentBuild.GameConfig) ? null
                : _bundled.PathOf(picked.BundledGameConfigFilename!);
            try
            {
                if (packages is not null) return Check(new(picked, globalHash, packages, GameContent.Load(packages, config, global), isFallback));
            }
            catch (Exception e) when (IsUnreadable(e))
            {
                QMLogger.LogWarning($"Newer packages cannot be read: {e.GetBaseException().Message}");
            }
            return Check(new(picked, globalHash, null, GameContent.Load(_content, config, global), isFallback));

            LoadedGameConfig Check(LoadedGameConfig read)
            {
                var choice = ToChoice((picked, globalHash, read.Packages));
                if (!isChanged && Trials.IsSound(choice)) return read;
                if (DeliveredContent.FindFaults(read.Packages ?? _built, config, globalHash is null ? null : _globalConfigs.Load(globalHash)) is [var fault, ..]) throw new UnsoundContentException(choice, $"{fault}");
                try
                {
                    TutorialContent.Read(read.Content.Tutorials);
                    if (!ContentTexts.ReadManifest(read.Packages ?? _content).SupportedLanguages.Exists(language => language.LanguageCode == ContentTexts.English)) throw new InvalidDataException("there is no English");
                }
                catch (Exception e) when (e is not OutOfMemoryException)
                {
                    throw new UnsoundContentException(choice, $"lessons or languages: {e.Message}");
                }
                if (!isChanged) Trials.MarkAsSound(choice);
                return read;
            }
        }
    }

    /// <summary>As long as it is still there.</summary>
    private (PickedGameConfig Picked, string? GlobalHash, string? Packages) GetLastGood()
    {
        var (good, own) = (Trials.Good, _picker.BuiltIn);
        var packages = good.Packages is null ? null : Packages.FolderOf(good.Packages);
        var isThere = !Trials.IsFailing(good) && (good.Game is null || _storage.Has(good.Game)) && (good.Global is null || _globalConfigs.CanLoadGameConfig(good.Global)) && (packages is null || Directory.Exists(packages));
        if (!isThere) (good, packages) = (new(), null);
        return (good.Game is null ? new(_multiConfig.multiConfigHash, own.gameConfigVersion, own.fileName) : new(good.MultiConfig, good.Game, null), good.Global, packages);
    }

    /// <summary>It can be read, but not played by.</summary>
    private sealed class UnsoundContentException(ContentChoice choice, string message) : Exception(message)
    {
        public ContentChoice Choice => choice;
    }

    /// <returns>Whether there is something else to try.</returns>
    private bool TryGiveUp(Exception fault)
    {
        if (fault is UnsoundContentException unsound)
        {
            _logger.Log($"Newer content has faults, and is not used: {unsound.Message}", LogLevel.Error);
            _hasFailed = HasLeftRules = true;
            Trials.Fail(unsound.Choice);
            return true;
        }
        if (_upgrades.Upgrade.toGameConfigVersion is null || !IsUnreadable(fault)) return false;
        // Whoever made it hears of it.
        _logger.Log($"Failed to deserialize game config: {fault.GetBaseException().Message}", LogLevel.Error, StackDict.New("fault", fault));
        _hasFailed = HasLeftRules = true;
        _upgrades.MarkGameConfigAsFailingToLoad();
        // It did nothing wrong.
        if (Trials.Good is { Game: { } good } last && _storage.Has(good) && !_upgrades.IsFailing(good)) _upgrades.Set(_multiConfig.multiConfigHash, last.MultiConfig, good);
        return true;
    }

    private static bool IsUnreadable(Exception fault) => fault is AggregateException or IOException or UnauthorizedAccessException or InvalidDataException || ServerJson.IsUnreadable(fault);

    private bool TryReadGlobal(string json, out GlobalConfigDto? global)
    {
        global = GlobalGameConfigDataDeserializer.Deserialize(json, _logger);
        if (global is null or { guildBoss: not null, guild: not null, general: not null }) return global is not null;
        // It belongs to something else.
        _logger.Log("The global config lacks what every game asks for", LogTopic.Configuration, LogLevel.Error);
        global = null;
        return false;
    }

    /// <summary>For games without a server: the host itself says what is newest.</summary>
    public void AskHost() => _requester.Request(LatestContent.FileName, null, LatestTimeoutMs, (bytes, error) =>
    {
        try
        {
            if (error is null && ServerJson.Read<LatestContent>(Encoding.UTF8.GetString(bytes!)) is { } latest) Take(latest);
            else QMLogger.LogWarning($"The content host does not say what is newest: {error?.errorCode}");
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            QMLogger.LogWarning($"The content host does not say what is newest: {e.Message}");
        }

        void Take(LatestContent latest)
        {
            Packages.Apply(new() { toManifestVersion = latest.toManifestVersion }, isStart: true, null);
            Updates.ApplyGameConfigState(new() { gameConfigVersion = latest.gameConfigVersion });
            Updates.ApplyGlobalGameConfigState(new() { globalGameConfig = latest.globalGameConfig });
        }
    });

    /// <summary>For developers: the next start finds a newer global configuration that says nothing.</summary>
    public void Debug_SetBrokenGlobalGameConfig() => _globalConfigs.SaveDownloadedConfig("broken_config_hash", "{}");

    /// <summary>Newer content is there, and will be ready in a moment.</summary>
    public bool IsReading => _reading is { IsCompleted: false };

    /// <summary>Something is on its way.</summary>
    public bool IsBusy => _requester.IsBusy || _downloader.IsBusy || IsReading;

    /// <summary>Once a frame.</summary>
    public void Update() => _downloader.Update();
}
