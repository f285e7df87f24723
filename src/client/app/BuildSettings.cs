using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>
/// What whoever hands out the game has set up for it: services outside, and the keys to them. They stand in a file beside the program; a service that is not named there is not
/// available, and nothing of it is shown.
/// </summary>
public sealed class BuildSettings
{
    /// <summary>Names another file, for developers.</summary>
    public const string FileVariable = "KALN_BUILD_SETTINGS";

    private const string FileName = "build.json", UnlockedKey = "DEBUG_SETTINGS_UNLOCKED";

    /// <summary>The hosted login of the maker's player accounts: who asks for it, and its address.</summary>
    public string? vellIdApplicationId, vellIdBaseUrl;

    /// <summary>Where that login leads back to the game, on systems that open such addresses with it. Elsewhere the game's server takes what it brings.</summary>
    public string? vellIdRedirectUrl;

    /// <summary>The page on which players collect points for the same account, and another address under which news may name it.</summary>
    public string? loyaltyProgramUrl, loyaltyProgramUrlInNews;

    /// <summary>Where players meet, and what else links of the game name without an address.</summary>
    public Dictionary<UrlTarget, string> urls = [];

    /// <summary>Opens what only developers may do on a server. Builds for players have none.</summary>
    public string? adminAuthenticationKey;

    /// <summary>Where the makers look after players, with {HOST} for the server on which somebody plays. For developers.</summary>
    public string? adminToolHost;

    /// <summary>The whole address of the server on which players play, for developers who read its logs while they try something on another one.</summary>
    public string? liveServer;

    /// <summary>Where recordings of players' battles are kept, with {ENVIRONMENT} for live, staging or ci, and what opens it. For developers.</summary>
    public string? replayServiceUrl, replayServiceKey;

    /// <summary>Where rules and saved games can be downloaded that testers have shared. For developers.</summary>
    public Dictionary<ParseMode, string> sharedDocuments = [];

    /// <summary>Signs what players of live matches send; the server's match service knows it too. Without it, there are no live matches on a server.</summary>
    public string? syncPvpIntegrityConstant;

    /// <summary>Where newer content comes from; if one does not answer, the next is asked.</summary>
    public List<string> contentHosts = [];

    /// <summary>The folder of this build's packages on those hosts. If it is empty, they lie in one that is named after the engine's version.</summary>
    public string? assetBundlesBucket = "bundles";

    /// <summary>At the service that shows rewarded videos.</summary>
    public string? adsApplicationKey;

    /// <summary>Nothing can be had for watching them, although there is a service.</summary>
    public bool hideAllAds;

    /// <summary>What a server has worked out is compared with what the game has.</summary>
    public bool discrepancyValidation = true;

    /// <summary>The log tells what is wrong with newer rules when they are loaded.</summary>
    public bool gameConfigValidation = true;

    /// <summary>News open where other web pages do, and not in the game.</summary>
    public bool showDoduvAdoPostsInBrowser;

    /// <summary>A server is told how the game is used.</summary>
    public bool tracking = true;

    public bool IsTrackingEnabled() => tracking;

    /// <summary>Testers find a button in the settings and in the pause of a battle that copies what a report needs.</summary>
    public bool showCopyDebugInfoButtonInSettings;

    /// <summary>Testers copy a battle from its pause: how it went, what was told of it, or how it stands.</summary>
    public bool showCopyReplayButtonInPauseMenu;

    /// <summary>Testers read in the settings where their build comes from.</summary>
    public bool showBuildInfoInSettings;

    /// <summary>Testers can go on as somebody in Korea where they are asked to agree to the terms.</summary>
    public bool showFakeBeingKoreanButtonInTermsOfUsePopup;

    /// <summary>Live matches outside any event are there for everybody.</summary>
    public bool showSandboxGamemodeButton;

    /// <summary>A server is sent the logs when something goes wrong.</summary>
    public bool autoUploadLogs;

    /// <summary>The tools of developers open without a code, or it was typed on this device.</summary>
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
            // Not what it says: that may be a key.
            QMLogger.LogWarning($"{path} cannot be read ({e.GetType().Name}): the game goes on without services outside");
            return new();
        }
    }
}
