using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Content that was chosen and loaded.</summary>
/// <param name="GlobalHash">Null for the built-in global configuration.</param>
/// <param name="IsFallback">Whether it is used because newer content could not be read.</param>
/// <param name="Packages">The folder with newer packages; null for the built-in ones.</param>
public sealed record LoadedGameConfig(PickedGameConfig Picked, string? GlobalHash, string? Packages, GameContent Content, bool IsFallback);

/// <summary>Chooses the content of the game, and downloads newer content that the server names. The built-in content is used if there is no newer one or if that one can't be read.</summary>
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

    /// <summary>Handles the servers' messages about newer content.</summary>
    public ContentUpdates Updates { get; }
    public NewsfeedManager News { get; }

    /// <summary>Whether there is a source for newer content.</summary>
    public bool HasHosts { get; }
    public ContentPackages Packages { get; }

    /// <summary>Tests newer content, which has to prove that the game works with it.</summary>
    public ContentTrials Trials { get; }

    /// <summary>The settings, in which developers can choose other rules than the server's.</summary>
    public Settings Settings { get; } = Settings.OfThisBuild();

    /// <summary>Whether the player's state comes from rules that aren't used any more, because they were for another build or can't be read.</summary>
    public bool HasLeftRules { get; private set; }

    /// <summary>Whether a developer has chosen the present rules.</summary>
    public bool IsGameConfigOverridden => _inUse?.Picked.GameConfigOverride == true;
    public bool IsMultiConfigOverridden => _inUse?.Picked.MultiConfigOverride == true;

    /// <summary>Whether there are newer rules, to which the game changes as soon as nothing is visible that depends on the old ones.</summary>
    public bool HasNewerRules { get; private set; }

    /// <summary>The versions of the present rules, as the server is told.</summary>
    public ContentVersions Versions =>
        new(_inUse?.Picked.GameConfigVersion, _inUse?.Picked.MultiConfigVersion, _inUse?.GlobalHash ?? _globalConfigs.BuiltInHash, _multiConfig.multiConfigHash);

    /// <param name="content">The folder with the built-in content.</param>
    /// <param name="folder">The folder with the player's files, relative to the data folder.</param>
    /// <param name="hosts">The hosts; without any there is no newer content.</param>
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
        // The version that was named last is kept, because it may be waiting for its packages.
        _storage.DeleteAllBut(_upgrades.Upgrade.toGameConfigVersion, Trials.Good.Game, chosen.gameConfigVersion);
        Updates.onChanged += ReadNewer;
        Packages.onChanged += Updates.HandlePackagesChanged;

        void Keep(GameConfigStateDto state)
        {
            (chosen.multiHashVersion, chosen.gameConfigVersion, chosen.variations) = (state.multiHashVersion, state.gameConfigVersion, state.variations);
            NetworkFile.Write(Path.Combine(folder, Chosen), ServerJson.ToText(chosen));
        }
    }

    /// <summary>The variations of experiments whose rules are built in.</summary>
    public IEnumerable<string> Variations => _multiConfig.gameConfigs.SelectMany(it => it.variations).Distinct();

    /// <summary>Loads the content at the start. A newer configuration that this version can't read is never tried again.</summary>
    public GameContent Load()
    {
        while (true)
        {
            var read = Choose();
            // This is stored first, so that the next start knows of it whatever happens.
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
                // The next attempt makes another choice.
            }
        }
    }

    /// <summary>
    /// Returns the content that a start would choose now, if it isn't in use yet; null without one. It is loaded in the background, so it is null until that has ended. The caller has to use the content.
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

    /// <summary>Marks the present content as good, because the player is in the game.</summary>
    public void MarkAsGood()
    {
        _before = null;
        Trials.Succeed();
    }

    /// <summary>Returns to the previous content, because the game could not change to that of <see cref="TakeNewer"/>.</summary>
    /// <returns>The previous content.</returns>
    public LoadedGameConfig? GoBack()
    {
        if (_before is not { } before || _inUse is not { } failing) return null;
        Trials.Fail(ToChoice((failing.Picked, failing.GlobalHash, failing.Packages)));
        (_inUse, _before) = (before, null);
        return before;
    }

    /// <summary>Loads newer content in the background, because the choice may have changed.</summary>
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
        // Built-in content was checked before it was published.
        if (BuildSettings.Current.gameConfigValidation && read.Picked.BundledGameConfigFilename is null) new GameConfigIntegrityValidator(read.Content.Config, read.Picked.GameConfigVersion, _logger).Validate();
        // The rules were readable, so the packages are the problem.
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
                // Developers may have edited the file, so errors in it are allowed for them.
                if (!Settings.AllowCheatMode) throw new InvalidDataException(fault);
                QMLogger.LogError(fault);
            }
            // The usual built-in configuration is in the packages.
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
                if (DeliveredContent.FindFault(read.Packages ?? _built, config, globalHash is null ? null : _globalConfigs.Load(globalHash)) is { } fault) throw new UnsoundContentException(choice, $"{fault}");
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

    /// <summary>Returns the last good content, if it still exists.</summary>
    private (PickedGameConfig Picked, string? GlobalHash, string? Packages) GetLastGood()
    {
        var (good, own) = (Trials.Good, _picker.BuiltIn);
        var packages = good.Packages is null ? null : Packages.FolderOf(good.Packages);
        var isThere = !Trials.IsFailing(good) && (good.Game is null || _storage.Has(good.Game)) && (good.Global is null || _globalConfigs.CanLoadGameConfig(good.Global)) && (packages is null || Directory.Exists(packages));
        if (!isThere) (good, packages) = (new(), null);
        return (good.Game is null ? new(_multiConfig.multiConfigHash, own.gameConfigVersion, own.fileName) : new(good.MultiConfig, good.Game, null), good.Global, packages);
    }

    /// <summary>The content can be read, but the game can't use it.</summary>
    private sealed class UnsoundContentException(ContentChoice choice, string message) : Exception(message)
    {
        public ContentChoice Choice => choice;
    }

    /// <returns>Whether there is other content to try.</returns>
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
        // The error is logged for the authors of the content.
        _logger.Log($"Failed to deserialize game config: {fault.GetBaseException().Message}", LogLevel.Error, StackDict.New("fault", fault));
        _hasFailed = HasLeftRules = true;
        _upgrades.MarkGameConfigAsFailingToLoad();
        // The previous good configuration is not to blame, so it is used again.
        if (Trials.Good is { Game: { } good } last && _storage.Has(good) && !_upgrades.IsFailing(good)) _upgrades.Set(_multiConfig.multiConfigHash, last.MultiConfig, good);
        return true;
    }

    private static bool IsUnreadable(Exception fault) => fault is AggregateException or IOException or UnauthorizedAccessException or InvalidDataException || ServerJson.IsUnreadable(fault);

    private bool TryReadGlobal(string json, out GlobalConfigDto? global)
    {
        global = GlobalGameConfigDataDeserializer.Deserialize(json, _logger);
        if (global is null or { guildBoss: not null, guild: not null, general: not null }) return global is not null;
        // The file has another kind of content.
        _logger.Log("The global config lacks what every game asks for", LogTopic.Configuration, LogLevel.Error);
        global = null;
        return false;
    }

    /// <summary>Asks the host for the newest content. This is for games without a server.</summary>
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

    /// <summary>Creates an empty global configuration for the next start. For developers.</summary>
    public void Debug_SetBrokenGlobalGameConfig() => _globalConfigs.SaveDownloadedConfig("broken_config_hash", "{}");

    /// <summary>Whether newer content is being loaded.</summary>
    public bool IsReading => _reading is { IsCompleted: false };

    /// <summary>Whether a download or loading is running.</summary>
    public bool IsBusy => _requester.IsBusy || _downloader.IsBusy || IsReading;

    /// <summary>Has to be called once a frame.</summary>
    public void Update() => _downloader.Update();
}
