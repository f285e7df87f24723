using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The menu that pauses a battle. The player can continue, restart or surrender, and set the volume, the speed and the quality.</summary>
public sealed class BattlePauseMenu : Behaviour, IBackButtonControlled
{
    // The menu lies over the heroes in the draft, which have a canvas of their own, and over tutorials, which continue afterwards
    private const int Order = KalnTutorialHud.Order + 5;
    private const float Edge = 40, SecondsToCome = 0.2f, Smallest = 0.92f;

    private Settings? _settings;
    private VerticalLayout _panel = null!;
    private SettingSliders? _sliders;
    private SettingTile _speed = null!, _graphics = null!;
    private TextLabel _title = null!, _warning = null!, _keys = null!;
    private VersionLines _version = null!;
    private CostButton _retry = null!;
    private Button _continue = null!, _surrender = null!, _connect = null!;
    private Action _onRetry = null!, _onSurrender = null!, _onConnect = null!;
    private Action? _onClose, _onSpeed;
    private bool _losesBattle, _hasPrize, _isLeaving;
    private Cost? _retryCost;
    private Tween? _moving;

    /// <summary>The button for which the player has to confirm his choice.</summary>
    private Component _asked = null!;
    private Appearance _question;

    /// <summary>Closes the window after the player has confirmed.</summary>
    private Action? _onAgreedToClose;

    internal ReplayDataCollectorContainer Copies { get; private set; } = null!;
    public IBackButtonManager? BackButtonManager { get; set; }
    public bool IsPopup => true;
    public bool ShouldBeAlwaysOnTop => false;

    /// <summary>False while the menu is disappearing.</summary>
    public bool IsOpen => SceneObject.ActiveSelf && !_isLeaving;

    public void Init(Settings settings)
    {
        _settings = settings;
        if (settings == null || _sliders != null) return;
        // The settings stand between the title and the buttons
        _sliders = SettingSliders.Create(_panel, settings);
        _sliders.Transform.SiblingIndex = 1;
        var tiles = Row(_panel, 12);
        tiles.ExpandWidth = true;
        tiles.Transform.SiblingIndex = 2;
        _speed = SettingTile.Create("fast", tiles, () => _onSpeed?.Invoke(), Refresh);
        _graphics = SettingTile.Create("eye", tiles, () => settings.GraphicsQuality = SettingTile.Next(settings.GraphicsQuality), Refresh);
    }

    /// <param name="isLive">Whether an opponent goes on playing while the menu is open.</param>
    /// <param name="onRetry">Restarts the battle; null hides the button.</param>
    /// <param name="onSurrender">Gives the battle up; null hides the button.</param>
    /// <param name="losesBattle">Whether leaving loses the battle, so that the player has to confirm it. Before the start nothing is lost.</param>
    /// <param name="onSpeed">Switches to the next speed; null hides the button.</param>
    /// <param name="onConnect">Opens the way to the player's game on another device; null hides the button.</param>
    /// <param name="warning">The term that tells what a surrender loses besides the battle; null for the energy that a new try costs.</param>
    /// <param name="hasPrize">Whether the prize is already won, so that leaving is no surrender.</param>
    /// <param name="hasKeys">Whether the battle can be played with keys.</param>
    /// <param name="hasReach">Whether the player can see where enemies can strike.</param>
    /// <param name="animate">False when the player returns to the menu from another screen.</param>
    public void Show(
        bool isLive, Action onClose, Action? onRetry, Cost? retryCost, Action? onSurrender, Action? onSpeed, Action? onConnect = null, bool losesBattle = true, string? warning = null,
        bool hasPrize = false, bool hasKeys = true, bool hasReach = true, bool animate = true)
    {
        (_onClose, _onRetry, _onSurrender, _onSpeed, _onConnect) = (onClose, onRetry!, onSurrender!, onSpeed, onConnect!);
        _title.Say(isLive ? "UI/PauseMenu_Title_Live" : "UI/PauseMenu_Title");
        _connect.SceneObject.SetActive(onConnect != null);
        _keys.Say(hasReach ? "UI/PauseMenu_Keys" : "UI/PauseMenu_Keys_NoReach").SceneObject.SetActive(hasKeys);
        _retry.SceneObject.SetActive(onRetry != null);
        _surrender.SceneObject.SetActive(onSurrender != null);
        if (losesBattle && retryCost != null) warning ??= onRetry == null ? "UI/PauseMenu_EnergyIsSpent_NoRetry" : "UI/PauseMenu_EnergyIsSpent";
        _warning.Say(warning ?? "", ("AMOUNT", retryCost?.Amount)).In(hasPrize ? "text" : "enemy+35").SceneObject.SetActive(onSurrender != null && warning != null);
        if (retryCost is { } cost) _retry.Show(cost);
        else _retry.Show();
        (_losesBattle, _hasPrize, _retryCost) = (losesBattle, hasPrize, retryCost);
        _surrender.Style(hasPrize ? "button.green" : losesBattle ? "button.danger" : "button").Main();
        AskAgain(null);
        Refresh();
        // The player may have signed in since the battle began.
        _version.Show(UserId);
        // If the menu is just disappearing, it starts anew.
        SceneObject.SetActive(false);
        SceneObject.SetActive(true);
        Come(animate);
    }

    /// <summary>Asks before the window is closed, because that also gives the battle up.</summary>
    /// <param name="giveUpAndClose">Gives the battle up and closes the window. It also runs when the player closes the window once more after reading the question.</param>
    /// <param name="isLost">Whether closing loses the battle even if there is no button to surrender, as in the first battles.</param>
    /// <returns>False if nothing would be lost.</returns>
    public bool AskBeforeClosing(Action giveUpAndClose, bool isLost)
    {
        if (!IsOpen || !isLost && !_surrender.SceneObject.ActiveSelf || !_losesBattle || _hasPrize) return false;
        _surrender.SceneObject.SetActive(true);
        if (_onAgreedToClose == null) AskAgain(_surrender, giveUpAndClose);
        else if (_question.IsRead) giveUpAndClose();
        return true;
    }

    public void OnContinue()
    {
        SoundPlayer.Instance?.OnPopupClose(playSound: true);
        Close(null);
    }

    public void HandleOnBackButtonPressed() => OnContinue();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    internal void Build()
    {
        var canvas = SceneObject.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, Order);
        SceneObject.Add<Raycaster>();
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        _panel = Stack(this, 24, "panel");
        _panel.Padding = new(Edge, Edge, Edge, Edge);
        _panel.RectTransform.SizeDelta = new(760, 0);
        _panel.SceneObject.Add<FitContent>().Height = true;
        _title = Text("UI/PauseMenu_Title", "title.center", _panel);
        _continue = Act("UI/PauseMenu_Continue", "button.primary", _panel, OnContinue).Main();
        _retry = CostButton.Create("UI/PauseMenu_Retry", "button.info", _panel, OnRetry);
        _surrender = Act("UI/PauseMenu_Surrender", "button.danger", _panel, () => CloseIfSure(_surrender, _onAgreedToClose ?? _onSurrender, animate: false)).Main();
        _warning = Text("", "body.center", _panel);
        _connect = Act("UI/PauseMenu_Connect", "button", _panel, () => Close(_onConnect), "person");
        _keys = Text("UI/PauseMenu_Keys", "caption.center", _panel);
        _keys.Wrap = true;
        CopyDebugDataButton.AddTo(_panel);
        _version = VersionLines.Create(_panel, static () => Globals.Get()?.menuSystems);
        Copies = Shape.New<RectTransform>("Copies", "", _panel).Size(0, 100).SceneObject.Add<ReplayDataCollectorContainer>();
    }

    /// <summary>The ID of the player; null if the game has no accounts.</summary>
    private static string? UserId => Globals.Get()?.gameServices is { HasAccounts: true } services ? services.GetUserId() : null;

    protected override void OnEnabled() => BackButtonManager?.Register(this);
    protected override void OnDisabled() => BackButtonManager?.Unregister(this);

    /// <summary>Lets the menu appear like all popups.</summary>
    private void Come(bool animate)
    {
        SoundPlayer.Instance?.OnPopupOpen(animate);
        (_isLeaving, Get<Raycaster>()!.Enabled) = (false, true);
        Move(animate ? 0 : 1, 1);
    }

    private void Go()
    {
        (_isLeaving, Get<Raycaster>()!.Enabled) = (true, false);
        BackButtonManager?.Unregister(this);
        Move(1, 0).OnDone(() => SceneObject.SetActive(false));
    }

    private Tween Move(float from, float to)
    {
        _moving?.Destroy();
        Pose(from);
        _moving = Tween.To(this, () => from, Pose, to, SecondsToCome);
        _moving.Delta = static () => Clock.RealDelta;
        return _moving;
    }

    private void Pose(float shown)
    {
        GetOrAddComponent<CanvasGroup>().Alpha = shown;
        var size = Smallest + (1 - Smallest) * shown;
        _panel.RectTransform.LocalScale = new(size, size, 1);
    }

    private void Refresh()
    {
        if (_settings == null) return;
        _sliders!.Refresh();
        _speed.SceneObject.SetActive(_onSpeed != null);
        _speed.Show(_settings.GetGameSpeed());
        _graphics.Show(_settings.GraphicsQuality);
    }

    /// <summary>Asks for confirmation only if the player can pay for a new try. The price may have become affordable since the menu opened.</summary>
    private void OnRetry()
    {
        if (_retryCost?.IsThere != false) CloseIfSure(_retry, _onRetry);
        else Close(_onRetry);
    }

    /// <summary>Closes the menu and runs the action. If the battle would be lost, the player has to tap the button twice.</summary>
    private void CloseIfSure(Component button, Action then, bool animate = true)
    {
        if (!_losesBattle || _hasPrize && button == _surrender || _asked == button && _question.IsRead) Close(then, animate);
        else if (_asked != button)
        {
            AskAgain(button);
            // Whoever presses enter twice has lost nothing, and goes back to the button for a yes.
            KeyFocus.PassTo(_continue);
        }
    }

    private void AskAgain(Component? button, Action? giveUpAndClose = null)
    {
        (_asked, _question, _onAgreedToClose) = (button!, Appearance.Now, giveUpAndClose);
        _surrender.GetInChildren<TextLabel>(inactive: true)[0].Say(
            _hasPrize ? "UI/PauseMenu_FinishWithPrize" : giveUpAndClose != null ? "UI/PauseMenu_SurrenderAndClose" : button == _surrender ? "UI/PauseMenu_SurrenderAgain" : _losesBattle ? "UI/PauseMenu_Surrender" : "UI/BattleEndScreen_Leave");
        _retry.Words.Say(button == _retry ? "UI/PauseMenu_RetryAgain" : "UI/PauseMenu_Retry");
    }

    /// <param name="animate">False if the last picture of the battle has to be visible behind the next screen at once.</param>
    private void Close(Action? then, bool animate = true)
    {
        if (animate) Go();
        else SceneObject.SetActive(false);
        Copies.Clear();
        _onClose?.Invoke();
        then?.Invoke();
    }
}
