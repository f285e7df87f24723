namespace KalnClient;

/// <summary>Logs in and out of the maker's player accounts, step by step.</summary>
public sealed class DebugSettingsCheatMenuVellId : DebugPanel
{
    private CognitoAuthenticationService? _listensTo;
    private string _redirect = "", _status = "";
    private bool _isLoggingIn;

    public override string Name => "Player account";
    public override int Order => 7;
    public override bool IsThere => Service != null;

    private CognitoAuthenticationService? Service => Menus.Campaign?.Player.Services.cognitoAuthenticationService;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            if (Service is not { } service) yield break;
            Listen(service);
            yield return new DebugText(() => $"VellId: {service.GetUserId()}\nEmail: {service.GetEmail()}");
            yield return new DebugText(() => _status);
            if (service.GetUserId() == null)
            {
                yield return new DebugInput("Address to which the login page leads", () => _redirect, text => _redirect = text);
                if (!_isLoggingIn) yield return new DebugButton("Login", OnLogInButton) { Note = "Opens the login page." };
                yield break;
            }
            yield return new DebugButton("Refresh the token", RefreshToken);
            yield return new DebugButton("Log out", OnLogOutButton);
        }
    }

    private void Listen(CognitoAuthenticationService service)
    {
        if (_listensTo == service) return;
        _listensTo = service;
        service.onLoginStarted += () => (_status, _isLoggingIn) = ("Login: code challenge ...", true);
        service.onLoginCompleted += (result, error) => (_status, _isLoggingIn) = (result != null ? "Login: successful" : $"Login: failed: {error}", false);
    }

    private void OnLogInButton()
    {
        var address = _redirect;
        _redirect = "";
        if (address == "")
        {
            _status = "Login: open login url\nPaste redirect URL above and press \"Login\"";
            Service!.OpenLoginUi();
        }
        else if (CognitoAuthenticationService.GetRedirectUrlParameters(address) is ({ } code, { } state)) Service!.ExchangeGrantCode(code, state, _ => ShowAgain());
        else _status = "Login: failed, can't get redirect URL parameters";
    }

    private void RefreshToken()
    {
        _status = "Authentication: refresh token";
        Service!.RefreshToken(isDone => _status = isDone ? "Authentication: refresh token successful" : "Authentication: refresh token failed, not logged in");
    }

    private void OnLogOutButton()
    {
        _status = "Logout: in progress";
        Service!.Logout(isDone =>
        {
            _status = isDone ? "Logout: successful" : "Logout: failed, not logged in";
            ShowAgain();
        });
    }

    /// <summary>Other buttons are there now.</summary>
    private void ShowAgain()
    {
        if (!Menus.debugSettingsMenu.Get()!.IsHidden()) Menus.debugSettingsMenu.Get()!.Show<DebugSettingsCheatMenuVellId>();
    }
}
