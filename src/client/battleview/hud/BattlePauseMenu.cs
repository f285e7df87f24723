#nullable disable annotations
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets the player go on, begin the battle anew or give it up, and choose how loud everything is.</summary>
public sealed class BattlePauseMenu : Behaviour, IBackButtonControlled
{
    // Before the heroes to choose from, who have a canvas of their own
    private const int Order = 940;
    private const float Top = 140, SliderHeight = 84, ButtonHeight = 132;
    private readonly List<(Slider Slider, Func<float> Get)> _sliders = [];
    private Settings _settings;
    private readonly List<Button> _choices = [];
    private Image _panel;
    private Button _retry, _surrender;
    private TextLabel _retryText;
    private Action _onClose, _onRetry, _onSurrender;

    internal ReplayDataCollectorContainer Copies { get; private set; }
    public IBackButtonManager BackButtonManager { get; set; }
    public bool IsPopup => true;
    public bool ShouldBeAlwaysOnTop => false;

    public void Init(Settings settings) => _settings = settings;

    /// <param name="onRetry">None takes the choice away.</param>
    /// <param name="onSurrender">None takes the choice away.</param>
    public void Show(Action onClose, Action onRetry, int retryCost, Action onSurrender)
    {
        (_onClose, _onRetry, _onSurrender) = (onClose, onRetry, onSurrender);
        _retry.SceneObject.SetActive(onRetry != null);
        _surrender.SceneObject.SetActive(onSurrender != null);
        _retryText.Text = HudTexts.Get("UI/PauseMenu_Retry").ToUpperInvariant() + (retryCost > 0 ? $" ({retryCost})" : "");
        if (_settings != null)
        {
            foreach (var (slider, get) in _sliders) slider.SetSilently(get());
        }
        var y = Top + _sliders.Count * SliderHeight + 20;
        foreach (var choice in _choices)
        {
            if (!choice.SceneObject.ActiveSelf) continue;
            choice.RectTransform.AnchoredPosition = new(0, -y);
            y += ButtonHeight;
        }
        _panel.RectTransform.SizeDelta = _panel.RectTransform.SizeDelta with { Y = y + 24 };
        ((RectTransform)Copies.Transform).AnchoredPosition = new(0, -(y + 24) / 2 - 70);
        SceneObject.SetActive(true);
    }

    public void OnContinue() => Close(null);
    public void HandleOnBackButtonPressed() => OnContinue();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    internal void Build()
    {
        var canvas = SceneObject.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, Order);
        SceneObject.Add<Raycaster>();
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        var panel = _panel = Panel("panel", this, Align.MiddleCenter, 0, 0, 640, 0);
        Text(HudTexts.Get("UI/PauseMenu_Title").ToUpperInvariant(), "title.center", panel, Align.UpperCenter, 0, -36, 560, 80, Align.MiddleCenter);
        Slide("UI/PauseMenu_Sound", -80, 0, () => _settings.GetSoundVolume(), value => SoundPlayer.Instance?.SetSoundVolume(value));
        Slide("UI/PauseMenu_Music", -80, 0, () => _settings.GetMusicVolume(), value => SoundPlayer.Instance?.SetMusicVolume(value));
        Slide("UI/PauseMenu_ScreenShake", 0, 1, () => _settings.GetScreenShake(), value => _settings?.SetScreenShake(value));
        Choice("UI/PauseMenu_Continue", "button.primary", OnContinue);
        _retry = Choice("UI/PauseMenu_Retry", "button.info", () => Close(_onRetry));
        _surrender = Choice("UI/PauseMenu_Surrender", "button.danger", () => Close(_onSurrender));
        Copies = At(Shape.New<RectTransform>("Copies", "", this), Align.MiddleCenter, 0, 0, 640, 100).SceneObject.Add<ReplayDataCollectorContainer>();
        _retryText = _retry.GetInChildren<TextLabel>(inactive: true)[0];

        Button Choice(string term, string style, Action onTap)
        {
            var button = At(Shape.New<Button>(term[(term.LastIndexOf('/') + 1)..], style, panel).Text(HudTexts.Get(term).ToUpperInvariant()), Align.UpperCenter, 0, 0, 520, 112);
            button.Clicked.Add(onTap);
            _choices.Add(button);
            return button;
        }

        void Slide(string term, float min, float max, Func<float> get, Action<float> set)
        {
            var y = -Top - _sliders.Count * SliderHeight;
            Text(HudTexts.Get(term), "body", panel, Align.UpperLeft, 60, y, 180, 60);
            var slider = At(Shape.New<Slider>(term[(term.LastIndexOf('/') + 1)..], "slider", panel), Align.UpperRight, -60, y, 330, 60);
            (slider.Min, slider.Max) = (min, max);
            slider.Changed.Add(set);
            _sliders.Add((slider, get));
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
