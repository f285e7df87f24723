using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>
/// The settings for outside services and their keys, which the publisher provides. They are in a file beside the program. A service that isn't named there is unavailable, and the game shows nothing of it.
/// </summary>
public sealed class BuildSettings
{
    /// <summary>The environment variable that names another file, for developers.</summary>
    public const string FileVariable = "KALN_BUILD_SETTINGS";

    private const string FileName = "build.json", UnlockedKey = "DEBUG_SETTINGS_UNLOCKED";

    /// <summary>The ID of the game and the address for the login with the maker's player accounts.</summary>
    public string? vellIdApplicationId, vellIdBaseUrl;

    /// <summary>The address with which a login with the maker's player account opens the game, on systems that support this. On others the game's server receives the result of the login.</summary>
    public string? vellIdRedirectUrl;

    /// <summary>The page on which players collect points for their player account, and another address of that page, which news may use.</summary>
    public string? loyaltyProgramUrl, loyaltyProgramUrlInNews;

    /// <summary>The addresses of players' communities and of other pages that the game links by name.</summary>
    public Dictionary<UrlTarget, string> urls = [];

    /// <summary>The key for the developers' functions of a server. Builds for players have none.</summary>
    public string? adminAuthenticationKey;

    /// <summary>The address of the tool for player support, with {HOST} for the player's server. For developers.</summary>
    public string? adminToolHost;

    /// <summary>The full address of the server for players. Developers need it to read its logs while they use another server.</summary>
    public string? liveServer;

    /// <summary>The address of the service that stores recordings of players' battles, with {ENVIRONMENT} for live, staging or ci, and the key to it. For developers.</summary>
    public string? replayServiceUrl, replayServiceKey;

    /// <summary>The addresses from which rules and saved games of testers can be downloaded. For developers.</summary>
    public Dictionary<ParseMode, string> sharedDocuments = [];

    /// <summary>The key with which players' messages in live matches are signed. The match service of the server has it, too. Without it there are no live matches on a server.</summary>
    public string? syncPvpIntegrityConstant;

    /// <summary>The hosts for newer content. If one doesn't answer, the next one is tried.</summary>
    public List<string> contentHosts = [];

    /// <summary>The folder with this build's packages on the content hosts. If it is empty, the folder is named after the engine's version.</summary>
    public string? assetBundlesBucket = "bundles";

    /// <summary>The key for the service with rewarded videos.</summary>
    public string? adsApplicationKey;

    /// <summary>Whether rewarded videos are hidden although there is a service for them.</summary>
    public bool hideAllAds;

    /// <summary>Whether the server's results are compared with those of the game.</summary>
    public bool discrepancyValidation = true;

    /// <summary>Whether errors in newer rules are logged when they are loaded.</summary>
    public bool gameConfigValidation = true;

    /// <summary>Whether news are opened in the browser instead of the game.</summary>
    public bool showDoduvAdoPostsInBrowser;

    /// <summary>Whether the server is told how the game is used.</summary>
    public bool tracking = true;

    public bool IsTrackingEnabled() => tracking;

    /// <summary>Whether testers have a button in the settings and the pause menu that copies the data for a report.</summary>
    public bool showCopyDebugInfoButtonInSettings;

    /// <summary>Whether testers can copy a battle from the pause menu: its recording, its messages or its state.</summary>
    public bool showCopyReplayButtonInPauseMenu;

    /// <summary>Whether the settings show the origin of the build, for testers.</summary>
    public bool showBuildInfoInSettings;

    /// <summary>Whether testers can pretend to be in Korea when they are asked to accept the terms.</summary>
    public bool showFakeBeingKoreanButtonInTermsOfUsePopup;

    /// <summary>Whether all players can play live matches outside of events.</summary>
    public bool showSandboxGamemodeButton;

    /// <summary>Whether logs are sent to a server after an error.</summary>
    public bool autoUploadLogs;

    /// <summary>Whether the developers' tools are open, either without a code or because it was entered on this device.</summary>
    public static bool IsDebugSettingsEnabled() => ActiveBuildSettings.Developers switch
    {
        DeveloperAccess.Everybody => true, DeveloperAccess.ByCode => Engine.Preferences.GetInt(UnlockedKey) == 1, _ => false,
    };

    public static void UnlockDebugSettings() => Engine.Preferences.Set(UnlockedKey, "1");

    public static BuildSettings Current { get => field ??= Load(Environment.GetEnvironmentVariable(FileVariable) is { Length: > 0 } other ? other : Path.Combine(AppContext.BaseDirectory, FileName)); set; }

    public static BuildSettings Load(string path)
    {
        if (!File.Exists(path)) return new();
        try
        {
            return JsonConvert.DeserializeObject<BuildSettings>(File.ReadAllText(path)) ?? new();
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            // The content isn't logged, because it may contain a key.
            QMLogger.LogWarning($"{path} cannot be read ({e.GetType().Name}): the game goes on without services outside");
            return new();
        }
    }
}
