using System.Runtime.InteropServices;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The server on which the game is played.</summary>
/// <param name="EnvironmentName">The name for the files of the account, so that those of different servers stay separate.</param>
public sealed record EnvironmentData(string EnvironmentName, string EnvironmentUrlPart)
{
    /// <summary>The game is played without a server.</summary>
    public static readonly EnvironmentData Local = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, UserProgressionDataLoader.LOCAL_ENVIRONMENT);

    /// <summary>The name of the server for players.</summary>
    public string Host => EnvironmentUrlPart[(EnvironmentUrlPart.IndexOf("://", StringComparison.Ordinal) is >= 0 and var at ? at + 3 : 0)..];

    public bool IsOnThisMachine => EnvironmentUrlPart == UserProgressionDataLoader.LOCAL_ENVIRONMENT;

    /// <param name="address">The server's address: a host, possibly with a port and a path, or a full address. Null stands for this machine. A server that runs on it has no certificate, so its scheme can be left out.</param>
    /// <exception cref="FormatException">There can be no such server.</exception>
    public static EnvironmentData For(string? address)
    {
        if (string.IsNullOrEmpty(address) || address == UserProgressionDataLoader.LOCAL_ENVIRONMENT) return Local;
        if (!Uri.TryCreate(address.Contains("://") ? address : "https://" + address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https") || uri.Host.Length == 0
            || uri.UserInfo.Length > 0) throw new FormatException($"'{address}' is no address of a server; one looks like game.example.org or http://localhost:8080");
        if (uri.IsLoopback && !address.Contains("://"))
        {
            address = "http://" + address;
            uri = new(address);
        }
        var name = uri.IsDefaultPort ? uri.Host : $"{uri.Host}_{uri.Port}";
        // Addresses can contain colons, which some disks don't allow in file names.
        return new(string.Concat(name.Select(letter => char.IsAsciiLetterOrDigit(letter) || letter is '.' or '-' or '_' ? letter : '_')), address.TrimEnd('/'));
    }
}

public interface IKalnServiceEndpointData
{
    string AppStart { get; }
    string PlayerEvents { get; }
    string Channels { get; }
    string SyncPvpService { get; }
    string VellId { get; }
    string Tracking { get; }
    string Logs { get; }
    string Admin { get; }
    string LiveAdmin { get; }
    string Debug { get; }
    string GameEvents(string userId, string sessionId);
}

/// <summary>The addresses of a server's functions.</summary>
/// <param name="isLocal">Whether the server runs on a developer's machine without a certificate.</param>
public sealed class KalnServiceEndpointData(EnvironmentData environment, bool isLocal = false) : IKalnServiceEndpointData
{
    private const string FakeHost = "fake", LocalAdminTool = "http://localhost:9000";

    /// <summary>Whether all requests fail, as without a network.</summary>
    public bool IsFake { get; set; }

    public string AppStart => Base + "/appstart";
    public string PlayerEvents => Base + "/playerevents";
    public string Channels => Sockets + "/channels";
    public string SyncPvpService => Sockets + "/syncpvp";
    public string VellId => Base + "/vellid";
    public string Tracking => Base + "/tracking";
    public string Logs => Base + "/logs";
    public string Admin => Base + "/adminservice";
    public string LiveAdmin => (IsFake || environment.IsOnThisMachine || BuildSettings.Current.liveServer is not { Length: > 0 } live ? Base : live.TrimEnd('/')) + "/adminservice";
    public string Debug => Base + "/debug";

    /// <summary>The address of the player's page in the support tool; null if the build doesn't have that tool.</summary>
    public string? AdminToolPage(string userId)
    {
        if (userId.Length == 0) return null;
        var page = $"/user/{Uri.EscapeDataString(userId)}";
        if (isLocal || Uri.TryCreate(environment.EnvironmentUrlPart, UriKind.Absolute, out var address) && address.IsLoopback) return LocalAdminTool + page;
        return BuildSettings.Current.adminToolHost is { Length: > 0 } host ? $"https://{host.Replace("{HOST}", environment.Host, StringComparison.Ordinal)}{page}" : null;
    }

    public string GameEvents(string userId, string sessionId) => $"{Base}/gameevents/{Uri.EscapeDataString(userId)}/{Uri.EscapeDataString(sessionId)}";

    private string Base => IsFake ? ServerTransport.OfflineScheme + "://" + FakeHost
        : environment.IsOnThisMachine ? LocalBackend.Address
        : environment.EnvironmentUrlPart.Contains("://") ? environment.EnvironmentUrlPart
        : (isLocal ? "http://" : "https://") + environment.EnvironmentUrlPart;

    private string Sockets => Base is var address && address.StartsWith("http", StringComparison.Ordinal) ? "ws" + address[4..] : address;
}

public enum DistributionPlatform { AppleAppStore = 0, GooglePlayStore = 1, SamsungGalaxyStore = 2, Web = 3, Desktop = 4 }
public enum DevicePlatform { Ios = 0, Android = 1, Web = 2, Desktop = 3 }

/// <summary>The data about the game and the device for a server.</summary>
public sealed class DeviceDataDto
{
    public string? gameVersion, purchaseProvider, appId, apiVersion, bundleId, environmentId, buildBranchInfo, deviceId, model, os, clientType, advertisingId, manufacturer, locale,
        countryCode;
    public DistributionPlatform distributionPlatform;
    public DevicePlatform platform;
}

public sealed class DeviceData(
    string gameVersion, string? purchaseProvider = null, DistributionPlatform distributionPlatform = DistributionPlatform.Desktop, string? appId = null, string? apiVersion = null,
    string? bundleId = null, string? environmentId = null, string? buildBranchInfo = null) : IDeviceData
{
    private readonly DeviceLocale _locale = new();

    public DevicePlatform GetPlatform() => OperatingSystem.IsIOS() ? DevicePlatform.Ios : OperatingSystem.IsAndroid() ? DevicePlatform.Android
        : OperatingSystem.IsBrowser() ? DevicePlatform.Web : DevicePlatform.Desktop;
    public string GetDeviceId() => InstallIdManager.Instance().InstallId;
    public string GetModel() => Engine.Devices.Model;
    public string GetOs() => RuntimeInformation.OSDescription;

    public string GetClientType() => distributionPlatform switch
    {
        DistributionPlatform.AppleAppStore => "Apple", DistributionPlatform.GooglePlayStore => "Google", DistributionPlatform.SamsungGalaxyStore => "Samsung", _ => "Unknown",
    };

    public string? GetLocale() => _locale.GetLocale();
    public string? GetTwoLetterCountryCode() => _locale.GetTwoLetterCountryCode();

    public DeviceDataDto GetDeviceDataInfoForTracking() => new()
    {
        gameVersion = gameVersion, purchaseProvider = purchaseProvider, distributionPlatform = distributionPlatform, appId = appId, apiVersion = apiVersion, bundleId = bundleId,
        environmentId = environmentId, buildBranchInfo = buildBranchInfo, platform = GetPlatform(), deviceId = GetDeviceId(), model = GetModel(), os = GetOs(),
        clientType = GetClientType(), manufacturer = Engine.Devices.Manufacturer, locale = GetLocale(), countryCode = GetTwoLetterCountryCode(),
    };
}

/// <summary>The ID of this installation. It doesn't identify the player.</summary>
public sealed class InstallIdManager
{
    private const string FileName = "installid";
    private static InstallIdManager? _instance;
    private string? _installId;

    /// <summary>Whether the device's own ID may be used. Desktop computers have none, so theirs is always random.</summary>
    public static bool IsSecure { get; set; } = true;

    public static InstallIdManager Instance() => _instance ??= new();

    public string InstallId
    {
        get
        {
            if (_installId is not null) return _installId;
            try
            {
                if (NetworkFile.LoadPatiently(FileName)?.Trim() is { Length: > 0 } kept) return _installId = kept;
                _installId = Guid.NewGuid().ToString();
                SaveLoad.SaveString(FileName, _installId);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                QMLogger.LogWarning($"The installation has no lasting id: {e.Message}");
            }
            // If the file can't be read now, it is kept for the next start.
            return _installId ??= Guid.NewGuid().ToString();
        }
    }
}
