using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The buttons to link the game to other accounts and to move it to another device. What is not available is hidden.</summary>
internal sealed class ConnectWidget : Behaviour
{
    /// <summary>The width of the button beside a code, so that all fields end at the same place.</summary>
    public const float CodeButtonWidth = 284;

    private MenuSystems _menus = null!;
    private Button _vellId = null!;
    private SceneObject _connected = null!, _why = null!, _code = null!, _ownCode = null!, _club = null!;
    private WebCodeConnectWidget _codeInput = null!;

    private VellIdService? VellId => _menus.Services?.vellIdService;

    public static ConnectWidget Create(EngineObject parent, MenuSystems menus)
    {
        var rows = Stack(parent, 12);
        var it = rows.SceneObject.Add<ConnectWidget>();
        it._menus = menus;
        it._vellId = Act("UI/Settings_PlayerAccount_Connect", "button.info", rows, it.HandleVellId, "person");
        it._connected = Text(KalnLocalization.Ui.MultiDevice_VellIdConnectedState, "body.center", rows).In("green+20").SceneObject;
        it._why = Text("UI/MultiDevice_Connect_Tooltip_Header", "body.center", rows).In("cyan").Explain("UI/MultiDevice_Connect_Tooltip_Header", "UI/MultiDevice_Connect_Tooltip_Content").SceneObject;
        it._club = Text("UI/LoyaltyProgram_connect_update_prompt_description_club", "body.center", rows).In("gold").SceneObject;
        it._ownCode = Act("UI/Settings_TransferCode_Show", "button", rows, menus.viewCommandExecutor.ShowTransferCode, "open").SceneObject;
        var code = Row(rows, 12);
        (it._code, it._codeInput) = (code.SceneObject, WebCodeConnectWidget.Create(code, menus));
        return it;
    }

    /// <summary>Shows the available buttons. The field for another device's code is hidden for players who have played long, as it would replace their game.</summary>
    public void Show()
    {
        _vellId.SceneObject.SetActive(VellId != null);
        _connected.SetActive(VellId?.IsConnected() == true);
        _why.SetActive(VellId is { } service && !service.IsConnected());
        _club.SetActive(VellId is { } login && !login.IsConnected() && Globals.Get()?.globalValues.enableLoyaltyProgram == true);
        _vellId.GetInChildren<TextLabel>(inactive: true)[^1].Say(VellId?.IsConnected() == true ? "UI/Settings_PlayerAccount_Disconnect" : "UI/Settings_PlayerAccount_Connect");
        _code.SetActive(_menus.Player.FeatureUnlocker.ShouldShowConnectButtonInGame() && string.IsNullOrEmpty(_menus.Player.TransferCodeProgression.GetTransferCode()));
        // While the field for another device's code is visible, players can't get a code of their own: once they have one, the field never appears again.
        _ownCode.SetActive(!_code.ActiveSelf);
        _codeInput.Show();
    }

    /// <summary>Clears the text from an earlier visit.</summary>
    public void ForgetCode() => _codeInput.Forget();

    private void HandleVellId()
    {
        if (VellId?.IsConnected() == true) _menus.viewCommandExecutor.DisconnectFromVellId(_ => Show(), Transform);
        else _menus.viewCommandExecutor.ConnectWithVellIdIfNotConnected(_ => Show(), Transform);
    }
}

/// <summary>The field for the code of another device: three letters, two digits, three letters.</summary>
internal sealed class WebCodeConnectWidget : Behaviour
{
    private const string Form = "LLLDDLLL";
    private const int FirstGroup = 3, SecondGroup = 5, LongestShown = 10;

    private InputField _input = null!;
    private OnlineOfflineButton _connect = null!;
    private string _code = "";

    public static WebCodeConnectWidget Create(HorizontalLayout row, MenuSystems menus)
    {
        var it = row.SceneObject.Add<WebCodeConnectWidget>();
        it._input = Shape.New<InputField>("TransferCode", "input", row).Grow();
        it._input.Limit = LongestShown;
        it._input.Placeholder.Say("UI/Settings_TransferCode");
        it._input.Changed.Add(it.HandleChange);
        it._connect = OnlineOfflineButton.On(Act("UI/Settings_TransferCode_Use", "button.info", row, () => { }, "again").Size(ConnectWidget.CodeButtonWidth, 92));
        it._connect.Init(isValid =>
        {
            if (isValid) menus.viewCommandExecutor.ConnectWithProgressTransferCode(it._code.Replace("-", ""), _ => { }, automatic: false, it.Transform);
        }, menus.FlyoutManager);
        return it;
    }

    public void Show() => _connect.Show(isOnlineOnly: true);
    public void Forget() => _input.SetSilently(_code = "");

    /// <summary>Formats the typed code. Wrong characters are removed and dashes are inserted; deleting a dash deletes the letter before it.</summary>
    internal static string GetCode(string typed, string before)
    {
        var code = "";
        foreach (var it in typed)
            if (code.Length < Form.Length && (Form[code.Length] == 'D' ? char.IsAsciiDigit(it) : char.IsAsciiLetter(it))) code += char.ToUpperInvariant(it);
        if (before.EndsWith('-') && typed == before[..^1]) code = code[..^1];
        return code.Length < FirstGroup ? code : code.Length < SecondGroup ? $"{code[..FirstGroup]}-{code[FirstGroup..]}" : $"{code[..FirstGroup]}-{code[FirstGroup..SecondGroup]}-{code[SecondGroup..]}";
    }

    private void HandleChange(string typed)
    {
        _code = GetCode(typed, _code);
        if (_code == typed) return;
        _input.SetSilently(_code);
        _input.Caret = _code.Length;
    }
}
