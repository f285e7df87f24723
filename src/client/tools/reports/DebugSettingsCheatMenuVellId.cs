/*
 * Offers login, token refresh and logout through CognitoAuthenticationService and shows how the
 * last step went. Elements picks the controls by whether the service has a user id, and also
 * subscribes to the login events. The login takes two presses of the same button: with an empty
 * address it opens the login page, and with the pasted address it exchanges the code found there.
 * The steps report through _status, and callbacks redraw the panel with ShowAnew.
 */
namespace KalnClient;

/// <summary>Logs in and out of the publisher's player accounts, step by step.</summary>
public sealed class DebugSettingsCheatMenuVellId : DebugPanel
{
    /// <summary>
    /// The service whose events are already handled; see Listen.
    /// </summary>
    private CognitoAuthenticationService? _listensTo;
    private string _redirect = "", _status = "";
    private bool _isLoggingIn, _isLoggingOut;

    public override string Name => "Player account";
    public override int Order => 7;
    public override bool IsThere => Service != null;

    /// <summary>
    /// Looked up at each use, as the campaign may change. Null without a campaign, and then IsThere
    /// is false.
    /// </summary>
    private CognitoAuthenticationService? Service => Menus.Campaign?.Player.Services.cognitoAuthenticationService;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            if (Service is not { } service) yield break;
            Listen(service);
            yield return new DebugText(() => $"VellId: {service.GetUserId()}\nEmail: {service.GetEmail()}");
            // Reads _status through a delegate, so the element shows the current text and not the
            // one from when it was made.
            DebugText status = new(() => _status);
            if (service.GetUserId() == null)
            {
                yield return new DebugInput("Address to which the login page leads", () => _redirect, text => _redirect = text);
                yield return status;
                // Left out between the start and the completion of a login, so that no second one
                // is begun here meanwhile.
                if (!_isLoggingIn) yield return new DebugButton("Login", OnLogInButton) { Note = "Opens the login page." };
                yield break;
            }
            yield return status;
            yield return new DebugButton("Refresh the token", RefreshToken);
            if (!_isLoggingOut) yield return new DebugButton("Log out", OnLogOutButton);
        }
    }

    public override void HandleOnOpened() => _status = "";

    private void Listen(CognitoAuthenticationService service)
    {
        // Elements runs this on each enumeration; without the check, every redraw would add the
        // handlers once more.
        if (_listensTo == service) return;
        _listensTo = service;
        service.onLoginStarted += () => Tell("Login: code challenge ...", isLoggingIn: true);
        // The login may have been started elsewhere.
        service.onLoginCompleted += (result, error) => Tell(result != null ? "Login: successful" : $"Login: failed: {error}", isLoggingIn: false);

        void Tell(string status, bool isLoggingIn)
        {
            (_status, _isLoggingIn) = (status, isLoggingIn);
            ShowAnew();
        }
    }

    private void OnLogInButton()
    {
        var address = _redirect;
        // Emptied before the address is used, so each pasted address is tried once. After a
        // failure, the next press with an empty field opens the login page again.
        _redirect = "";
        if (address == "")
        {
            _status = "Login: open login url\nPaste redirect URL above and press \"Login\"";
            Service!.OpenLoginUi();
        }
        else if (CognitoAuthenticationService.GetRedirectUrlParameters(address) is ({ } code, { } state))
        {
            // Reached only if the address holds both a code and a state. On success _status is
            // left to the handler of onLoginCompleted.
            Service!.ExchangeGrantCode(code, state, isDone =>
            {
                // An address that belongs to another login causes no event, so the failure is shown here.
                if (!isDone) _status = $"Login: failed: {CognitoAuthenticationService.Failed}";
                ShowAnew();
            });
        }
        else _status = "Login: failed, can't get redirect URL parameters";
    }

    private void RefreshToken()
    {
        _status = "Authentication: refresh token";
        Service!.RefreshToken(isDone =>
        {
            _status = isDone ? "Authentication: refresh token successful" : "Authentication: refresh token failed, not logged in";
            ShowAnew();
        });
    }

    private void OnLogOutButton()
    {
        (_status, _isLoggingOut) = ("Logout: in progress", true);
        // The flag is cleared on success and on failure, so a failed logout brings the button
        // back.
        Service!.Logout(isDone =>
        {
            (_status, _isLoggingOut) = (isDone ? "Logout: successful" : "Logout: failed, not logged in", false);
            ShowAnew();
        });
    }
}
