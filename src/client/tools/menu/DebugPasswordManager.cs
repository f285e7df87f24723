using System.Security.Cryptography;
using Engine;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>The number of taps on the version before a code is asked for, so that players do not see the question by chance.</summary>
    private const int TapsToAsk = 10;

    private int _versionClickCount;
    public IMenu<DebugSettingsMenuLock> debugSettingsMenuLock => field ??= Create<DebugSettingsMenuLock>();

    /// <summary>Opens the developers' tools after taps on the version, but not in battles that belong to no player.</summary>
    internal void ShowDebugMenuForEnvironment()
    {
        if (Campaign == null) return;
        if (ActiveBuildSettings.Developers != DeveloperAccess.ByCode || BuildSettings.IsDebugSettingsEnabled() || ++_versionClickCount >= TapsToAsk) LeaveSettingsForTools();
    }

    /// <summary>Opens the tools and closes the settings; a battle stays open.</summary>
    internal void LeaveSettingsForTools()
    {
        viewCommandExecutor.ToDebugMenu();
        if (debugSettingsMenu.IsScreenOpened()) settingsMenu.Try(static it => it.AnimateHide());
    }
}

/// <summary>
/// In builds for testers, a code opens the tools of developers. The codes are no part of the program: a file beside the build holds the result of <see cref="Seal"/> for each kind of code. The typed text is never logged.
/// </summary>
public static class DebugPasswordManager
{
    private const string FileName = "access-codes.json";
    private const int Rounds = 200_000, SaltLength = 16, HashLength = 32;

    /// <summary>The action of each kind of code, by its name in the file.</summary>
    private static readonly Dictionary<string, Action<MenuSystems>> _configs = new()
    {
        ["menu"] = menus =>
        {
            BuildSettings.UnlockDebugSettings();
            menus.LeaveSettingsForTools();
        },
        // This code is for testers who need the player's data.
        ["info"] = menus => menus.debugSettingsInfoMenu.Get()!.Show(),
        ["cheats"] = menus =>
        {
            var isOn = !menus.Settings.IsCheatModeEnabled();
            GameOptionMenu.SwitchCheats(menus, isOn);
            DebugWidget.Get<DebugTimeTravelControls>(menus).Show(isOn);
        },
    };

    /// <summary>The sealed codes, by the names of their actions.</summary>
    internal static Dictionary<string, string> Codes { get; set; } = Read();

    /// <returns>Whether the code was right.</returns>
    public static bool TryApplyPassword(MenuSystems? menus, string text)
    {
        // All codes are compared, so that the time needed does not help to guess one.
        var found = _configs.Where(config => Codes.TryGetValue(config.Key, out var known) && IsSealOf(known, text)).ToList();
        if (ActiveBuildSettings.Developers == DeveloperAccess.Nobody || found.Count == 0)
        {
            QMLogger.LogError("An access code was typed that opens nothing");
            return false;
        }
        QMLogger.LogWarning("A valid access code was typed");
        found[0].Value(menus!);
        return true;
    }

    /// <summary>Returns the text that stands in the file for a code.</summary>
    public static string Seal(string code)
    {
        var salt = RandomNumberGenerator.GetBytes(SaltLength);
        return $"{Convert.ToHexString(salt)}:{Convert.ToHexString(Hash(code, salt))}";
    }

    private static bool IsSealOf(string known, string code)
    {
        try
        {
            return known.Split(':') is [var salt, var hash] && CryptographicOperations.FixedTimeEquals(Convert.FromHexString(hash), Hash(code, Convert.FromHexString(salt)));
        }
        catch (FormatException)
        {
            return false;
        }
    }

    private static byte[] Hash(string code, byte[] salt) => Rfc2898DeriveBytes.Pbkdf2(code, salt, Rounds, HashAlgorithmName.SHA256, HashLength);

    private static Dictionary<string, string> Read()
    {
        var file = Path.Combine(AppContext.BaseDirectory, FileName);
        try
        {
            return File.Exists(file) ? Newtonsoft.Json.JsonConvert.DeserializeObject<Dictionary<string, string>>(File.ReadAllText(file)) ?? [] : [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or Newtonsoft.Json.JsonException)
        {
            QMLogger.LogWarning($"{FileName} cannot be read");
            return [];
        }
    }
}

/// <summary>Asks testers for their code.</summary>
public sealed class DebugSettingsMenuLock : PanelPopup
{
    private const int LongestCode = 40;

    private InputField _code = null!;
    private Action<string> _onEntered = null!;

    public void InputPassword(Action<string> onEntered)
    {
        (_onEntered, _code.Text) = (onEntered, "");
        AnimateShow();
    }

    protected override void Build()
    {
        _code = Field<InputField>("Access code", Body);
        (_code.Limit, _code.Secret) = (LongestCode, true);
        _code.Submitted.Add(_ => Enter());
        _code.Ended.Add(_ =>
        {
            if (_code.Cancelled) AnimateHide();
        });
        Act("OK", "button.primary", Body, Enter);
    }

    /// <summary>The field is activated at once, as there is nothing else to do on this popup.</summary>
    protected override void OnFinishedShowing()
    {
        base.OnFinishedShowing();
        _code.Activate();
    }

    private void Enter()
    {
        AnimateHide();
        _onEntered(_code.Text);
    }
}
