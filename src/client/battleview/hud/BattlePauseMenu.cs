#nullable disable annotations
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets the player go on, begin the battle anew or give it up.</summary>
public sealed class BattlePauseMenu : Behaviour, IBackButtonControlled
{
    private Button _retry, _surrender;
    private TextLabel _retryText;
    private Action _onClose, _onRetry, _onSurrender;

    internal ReplayDataCollectorContainer Copies { get; private set; }
    public IBackButtonManager BackButtonManager { get; set; }
    public bool IsPopup => true;
    public bool ShouldBeAlwaysOnTop => false;

    /// <param name="onRetry">None takes the choice away.</param>
    /// <param name="onSurrender">None takes the choice away.</param>
    public void Show(Action onClose, Action onRetry, int retryCost, Action onSurrender)
    {
        (_onClose, _onRetry, _onSurrender) = (onClose, onRetry, onSurrender);
        _retry.SceneObject.SetActive(onRetry != null);
        _surrender.SceneObject.SetActive(onSurrender != null);
        _retryText.Text = HudTexts.Get("UI/PauseMenu_Retry").ToUpperInvariant() + (retryCost > 0 ? $" ({retryCost})" : "");
        SceneObject.SetActive(true);
    }

    public void OnContinue() => Close(null);
    public void HandleOnBackButtonPressed() => OnContinue();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    internal void Build()
    {
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        var panel = Panel("panel", this, Align.MiddleCenter, 0, 0, 640, 560);
        Text(HudTexts.Get("UI/PauseMenu_Title").ToUpperInvariant(), "title.center", panel, Align.UpperCenter, 0, -36, 560, 80, Align.MiddleCenter);
        Choice("UI/PauseMenu_Continue", "button.primary", -150, OnContinue);
        _retry = Choice("UI/PauseMenu_Retry", "button.info", -282, () => Close(_onRetry));
        _surrender = Choice("UI/PauseMenu_Surrender", "button.danger", -414, () => Close(_onSurrender));
        Copies = At(Shape.New<RectTransform>("Copies", "", this), Align.MiddleCenter, 0, -350, 640, 100).SceneObject.Add<ReplayDataCollectorContainer>();
        _retryText = _retry.GetInChildren<TextLabel>(inactive: true)[0];

        Button Choice(string term, string style, float y, Action onTap)
        {
            var button = At(Shape.New<Button>(term[(term.LastIndexOf('/') + 1)..], style, panel).Text(HudTexts.Get(term).ToUpperInvariant()), Align.UpperCenter, 0, y, 520, 112);
            button.Clicked.Add(onTap);
            return button;
        }
    }

    protected override void OnEnabled() => BackButtonManager?.Register(this);
    protected override void OnDisabled() => BackButtonManager?.Unregister(this);

    private void Close(Action then)
    {
        SceneObject.SetActive(false);
        _onClose?.Invoke();
        then?.Invoke();
    }
}
