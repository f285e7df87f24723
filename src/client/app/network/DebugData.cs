/*
 * Builds a plain-text report about the account, the server connection, the build and the device,
 * with one "Label: value" line for each value that is known. GetDebugString gathers what depends
 * on the player and the services, then appends GetStaticDebugString, which needs no instance and
 * so also works without them. Both hand their label and value pairs to Join, which turns the
 * values into text and passes them to AppendLine, where empty ones are dropped. The values are
 * read anew at each call. An entry that could open an account must be reduced to a state, as the
 * transfer code is to "none" or "set".
 */
using System.Globalization;
using System.Reflection;
using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The most important data for examining errors. It appears in reports and logs, so it contains nothing that gives access to an account.</summary>
public sealed class DebugData(GameServices services, UserProgression player, UserProgressionData data, Settings settings, ActiveBuildSettings buildSettings)
{
    /// <summary>
    /// Can be null; the report then has no "User" line, because Join leaves out empty values.
    /// </summary>
    public string? GetUserId() => services.GetLoginUser().userId;
    public string GetBranchName() => buildSettings.origin.Branch;

    /// <summary>
    /// Some entries become empty on purpose so that their line disappears: "Login" if the four user
    /// fields are empty, "Start-up time" if the duration is zero or less, and the two package lines
    /// if there is no Content. False and 0 are not empty, so "Connected: False" and "Events
    /// waiting: 0" do appear.
    /// </summary>
    public string GetDebugString()
    {
        var user = services.GetLoginUser();
        (string Label, object? Value)[] lines =
        [
            ("User", GetUserId()), ("Environment", services.Environment.EnvironmentName), ("Distribution", DistributionPlatform.Desktop), ("Game version", buildSettings.VersionWithVersionCode),
            ("Cheat mode", settings.IsCheatModeEnabled()), ("Time travel", TimeManager.IsTimeTraveling()), ("Frozen time", data.debug.frozenInTimeAt),
            ("Client time", TimeManager.CurrentClientTimeUtc()), ("Server time", TimeManager.ServerTimeUtc()), ("Connected", services.IsConnected()),
            ("Last event failed", services.clientApi.WasLastGameEventError()), ("Events waiting", services.GetGameEventQueueSize()),
            ("Login", string.Join(" ", new[] { user.userType, user.pgUsername, user.googleUsername, user.gameCenterUsername }.Where(name => !string.IsNullOrEmpty(name)))),
            // The code isn't shown, because it gives access to the account.
            ("Transfer code", string.IsNullOrEmpty(data.transferCode) ? "none" : "set"),
            ("SDK version", services.clientApi.GetClientSdkVersion()), ("Branch", GetBranchName()), ("Build", buildSettings.VersionCode), ("Commit", buildSettings.origin.Commit),
            ("Battle version", buildSettings.GetBattleVersion(ignore: false)), ("Meta version", buildSettings.GetMetaVersion(ignore: false)), ("Start-up time", Loader.GetAppStartDurationMs() is > 0 and var ms ? $"{ms} ms" : null),
            ("Battles won", player.campaignProgressions.GetFunnelCampaign() is var funnel ? Enumerable.Range(0, funnel.GetNumberOfLocations()).Count(funnel.HasWonLocation) : 0),
            ("Game configuration", services.GetGameConfigVersion()), ("Configurations", services.GetMultiConfigVersion()), ("Global configuration", services.ContentVersions.GlobalConfig),
            ("Address of the game configuration", GameConfigDownloadUrl.GetUrl(services.GetGameConfigVersion())), ("Address of the global configuration", GlobalConfigDownloadUrl.GetUrl(services.ContentVersions.GlobalConfig ?? "")),
            ("Packages", services.Content?.Packages.Version), ("Packages on their way", services.Content?.Packages.PendingVersion),
        ];
        // Each line that Join writes ends with a line break, so the two parts need no separator.
        return Join(lines) + GetStaticDebugString();
    }

    /// <summary>The data about the device and the build.</summary>
    public static string GetStaticDebugString() => Join(
    [
        ("Device id", InstallIdManager.Instance().InstallId), ("Manufacturer", Engine.Devices.Manufacturer), ("Model", Engine.Devices.Model), ("Os", Engine.Devices.OperatingSystem),
        ("Resolution", $"{Engine.Display.Size.X} x {Engine.Display.Size.Y}"), ("Processor", Engine.Devices.Processor), ("Region", Engine.LanguageHelper.Get2LetterCountryCode()), ("Locale", Engine.LanguageHelper.GetLocale()),
        ("System language", Engine.Terms.DeviceLanguage), ("Game Language", Engine.Terms.Language), ("Build date", GetBuildTime()),
        ("Company name", Assembly.GetEntryAssembly()?.GetCustomAttribute<AssemblyCompanyAttribute>()?.Company), ("Product name", ActiveBuildSettings.ProductName), ("App name", Assembly.GetEntryAssembly()?.GetName().Name), ("App version", new ActiveBuildSettings().VersionWithVersionCode), ("Tarvo version", typeof(Engine.World).Assembly.GetName().Version),
        ("Internet", System.Net.NetworkInformation.NetworkInterface.GetIsNetworkAvailable()), ("Total memory", Engine.Devices.MemoryMb),
        ("GraphicsDeviceType", Engine.Devices.GraphicsInterface), ("GraphicsDeviceName", Engine.Devices.GraphicsCard), ("GraphicsDeviceVersion", Engine.Devices.GraphicsDriver),
    ]);

    /// <summary>
    /// Takes the last write time of the client's library in the program's folder as the build time,
    /// in UTC and in the sortable form yyyy-MM-ddTHH:mm:ss. Anything that rewrites the file later,
    /// such as an edit in place, changes the result.
    /// </summary>
    public static string GetBuildTime() => File.GetLastWriteTimeUtc(Path.Combine(AppContext.BaseDirectory, "KalnClient.dll")).ToString("s", CultureInfo.InvariantCulture);

    /// <summary>Adds a line, unless the value is unknown.</summary>
    public static void AppendLine(StringBuilder builder, string label, string? value)
    {
        // Puts nothing between label and value, so the caller's label has to bring its own
        // separator, as Join does with ": ".
        if (!string.IsNullOrEmpty(value)) builder.Append(label).AppendLine(value);
    }

    private static string Join((string Label, object? Value)[] lines)
    {
        StringBuilder text = new();
        // The invariant culture keeps numbers and times the same on devices with different
        // languages, so that reports can be compared. A null value becomes empty text here and is
        // then skipped; an enum value is written by its name, for instance "Distribution:
        // Desktop".
        foreach (var (label, value) in lines) AppendLine(text, $"{label}: ", Convert.ToString(value, CultureInfo.InvariantCulture));
        return text.ToString();
    }
}
