using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Handles the server's answer to a login.</summary>
public sealed class AppStartAndConnectionResponseHandler
{
    private const string NoSuchUser = "no_such_user";

    private readonly UserProgression _userProgression;
    private readonly GameServices _gameServices;
    private MenuSystems? _menuSystems;
    private bool _hasNews;
    private UserData? _former;

    public AppStartAndConnectionResponseHandler(UserProgression userProgression, GameServices gameServices)
    {
        (_userProgression, _gameServices) = (userProgression, gameServices);
        gameServices.onConnectCompleted += OnConnectCompleted;
        gameServices.clientApi.onFormerUserFound += former => _former = former;
        // Without a server the answer has come before this object existed.
        if (gameServices.IsConnected()) OnConnectCompleted(null);
    }

    public void SetMenuSystems(MenuSystems menuSystems) => _menuSystems = menuSystems;

    public void OnConnectCompleted(Error? error)
    {
        if (error is null) _userProgression.ReplayProgression.GetBattleVersions();
        else if (error.errorCode == NoSuchUser)
        {
            CreateNewUser();
            _hasNews = true;
        }
    }

    public void CreateNewUser()
    {
        QMLogger.LogDebug("Creating new user since userId does not exist on server.");
        _gameServices.ResetUser();
        _userProgression.ResetUser();
    }

    /// <summary>Returns to a previous account. The data on this device belongs to the present one, and the server has the rest.</summary>
    private void GoBack(UserData former)
    {
        _gameServices.clientApi.AnswerFormer(former, goesBack: true);
        _userProgression.ResetUser();
        QuitUtil.QuitApplication();
    }

    /// <summary>Has to be called once a frame. It shows messages, but not during a battle.</summary>
    public void Update()
    {
        if (!_hasNews && _former is null || _menuSystems is null || Loader.IsLoading() || RunningBattle.IsBattleActive || _menuSystems.IsPopupOpen) return;
        if (_hasNews) _menuSystems.messagePopup.Get()!.Show(HudTexts.Get("UI/Server_NoSuchUser"));
        else
        {
            var former = _former!;
            _former = null;
            _menuSystems.messagePopup.Get()!.Show("UI/Server_FormerUser", cancel: true, okCallback: () => GoBack(former), cancelCallback: () => _gameServices.clientApi.AnswerFormer(former, goesBack: false),
                blocking: true);
        }
        _hasNews = false;
    }
}
