using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// A counter for one of the player's resources. A gain can be left out by <see cref="HideAmount"/> before it is granted, and is added visibly when it has flown to the counter. So the counter shows the owned amount without gains that are still flying.
/// </summary>
public sealed class ResourceBarWidget : PoolableWidget
{
    private const float Height = 66, LeastWidth = 168, SecondsOfOne = 0.25f, SecondsOfMany = 0.9f, LongestFlight = 2;
    private const int MaxParticles = 15;

    private readonly List<Gain> _gains = [];
    private Image _frame = null!, _sign = null!;
    private TextLabel _amount = null!, _timer = null!, _action = null!;
    private RectTransform _badge = null!;
    private Button _more = null!;
    private Func<int> _getRealAmount = () => 0;
    private Func<int>? _getMaxAmount;
    private int _realAmount, _hiddenAmount, _currentlyDisplayedAmount;

    /// <summary>How much of the running gains the shown number already contains.</summary>
    private int _shownOfGains;
    private float _width;
    private bool _isCounting;

    /// <summary>The text of the timer; null before it was set for the first time.</summary>
    private string? _left;
    private Tween? _timerGoes;

    /// <summary>A gain that is being counted up.</summary>
    private sealed class Gain
    {
        public required int Amount { get; init; }
        public double Start { get; set; }
        public Action? OnFinished { get; init; }
        public int Counted => (int)(Amount * Math.Clamp((Clock.RealNow - Start) / Duration, 0, 1));
        public float Duration => Amount > 1 ? SecondsOfMany : SecondsOfOne;
    }

    public event Action? OnCountUpStarted, OnCountUpFinished;

    public ResourceBarContentType ResourceType { get; private set; }
    public Action? OnTapped { get; set; }

    /// <summary>Called for developers after a tap has explained the resource, but not when a mouse rests on the counter.</summary>
    public Action? OnCheatTapped { get; set; }

    /// <summary>Called to get more of the resource. Null to hide the button.</summary>
    public Action? OnPlusTapped
    {
        get;
        set
        {
            field = value;
            ShowPlus(true);
        }
    }

    /// <summary>Shows or hides the plus button. It stays hidden when there is no way to get more.</summary>
    public void ShowPlus(bool isShown) => _more.SceneObject.SetActive(isShown && OnPlusTapped != null);

    /// <summary>The time until the resource grows, behind the amount; empty for none. The text appears and disappears by an animation.</summary>
    public string Timer
    {
        get => _left ?? "";
        set
        {
            if (_left == value) return;
            var (isFirst, wasThere) = (_left == null, Timer != "");
            _timerGoes?.Finish();
            (_left, _timerGoes) = (value, null);
            if (value == "" && wasThere && ActiveAndEnabled)
            {
                var group = _timer.GetOrAddComponent<CanvasGroup>();
                _timerGoes = Tween.To(_timer, () => group.Alpha, alpha => group.Alpha = alpha, 0f, Motion.Usual).OnDone(WriteTimer);
                return;
            }
            WriteTimer();
            if (value != "" && !wasThere && !isFirst) _timer.Pop();
        }
    }

    private void WriteTimer()
    {
        _timer.Text = Timer;
        _timer.SceneObject.SetActive(Timer != "");
        Fit();
    }

    public void Init(ResourceBarContentType resourceType, Func<int> getRealAmount, Func<int>? getMaxAmount = null)
    {
        (ResourceType, _getRealAmount, _getMaxAmount) = (resourceType, getRealAmount, getMaxAmount);
        (_sign.Sprite, _sign.Color) = PictureOf(resourceType);
        ResetWidget();
        UpdateDisplayedAmount(true);
    }

    /// <param name="rarity">The rarity, for things whose picture does not show it.</param>
    public void Show(Sprite sprite, Rarity? rarity = null)
    {
        (_sign.Sprite, _sign.Color) = (sprite, Color.White);
        _frame.Enabled = rarity != null;
        if (rarity != null) _frame.Style($"tile.{rarity}".ToLowerInvariant());
        Show();
    }

    /// <summary>Shows the counter. Gains that were left out while it was hidden are included at once.</summary>
    public void Show()
    {
        if (IsGone(nameof(Show)) || SceneObject.ActiveSelf) return;
        ResetWidget();
        SceneObject.SetActive(true);
        UpdateDisplayedAmount(true);
    }

    public void Hide()
    {
        if (IsGone(nameof(Hide))) return;
        SceneObject.SetActive(false);
        HideActionAmount();
    }

    /// <summary>Whether the counter was destroyed. That is logged, as a caller who keeps a counter longer than its page would see nothing.</summary>
    private bool IsGone(string operation)
    {
        if (this != null) return false;
        KalnViewLogger.Log($"ResourceBarWidget {operation}(): gameObject is null", KalnCore.LogTopic.Resources, KalnCore.LogLevel.Error);
        return true;
    }

    private int StillHidden => _hiddenAmount - _shownOfGains;

    /// <summary>The amount that will be shown when all flying gains have arrived.</summary>
    internal int ExpectedAmount => _currentlyDisplayedAmount + Math.Max(0, StillHidden);

    /// <summary>Leaves a gain out of the shown number until it has flown to the counter.</summary>
    public void HideAmount(int amount) => _hiddenAmount += amount;

    public void ResetWidget()
    {
        _hiddenAmount = 0;
        EndGains();
        HideActionAmount();
    }

    public void UpdateDisplayedAmount(bool immediately)
    {
        _realAmount = _getRealAmount();
        var gain = _realAmount - Math.Max(0, StillHidden) - _currentlyDisplayedAmount;
        if (!immediately && ActiveAndEnabled && gain > 0)
        {
            _hiddenAmount += gain;
            _gains.Add(new() { Amount = gain, Start = Clock.RealNow });
        }
        Write();
    }

    /// <summary>Lets pictures of a gain fly to the counter, which counts it up when the first ones arrive.</summary>
    /// <param name="onAnimationFinished">Called in any case; at once when the counter is not visible.</param>
    public void AnimateAmount(int amount, Vector3 worldPositionToAnimateParticlesFrom, Action? onAnimationFinished = null, Action? onCountUpFinished = null)
    {
        if (amount <= 0 || !ActiveAndEnabled)
        {
            ResetWidget();
            UpdateDisplayedAmount(true);
            onAnimationFinished?.Invoke();
            onCountUpFinished?.Invoke();
            return;
        }
        _realAmount = _getRealAmount();
        Gain gain = new() { Amount = amount, Start = Clock.RealNow + LongestFlight, OnFinished = onAnimationFinished + onCountUpFinished };
        _gains.Add(gain);
        var particles = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<AttractedParticles>(10, 10), _sign.Transform);
        if (ResourceType == ResourceBarContentType.Stamina || TypeOf(ResourceType) != null) particles.Show(ResourceType, amount, MaxParticles, worldPositionToAnimateParticlesFrom, Count);
        else
        {
            // The particles have the colour of the counter's icon, which may change with the season.
            particles.Particles.Color = (_sign.Color, _sign.Color);
            particles.Show(_sign.Sprite, Math.Min(amount, MaxParticles), worldPositionToAnimateParticlesFrom, Count, Theme.Color("gold"));
        }

        void Count(int _) => gain.Start = Math.Min(gain.Start, Clock.RealNow);
    }

    /// <summary>Shows beside the amount what the player is about to pay or to get.</summary>
    public void ShowActionAmount(int amount)
    {
        _badge.SceneObject.SetActive(amount != 0);
        _action.Say(KalnLocalization.Ui.ResourcesBar_ActionAmount, amount);
        _action.In(amount > 0 ? "green+30" : "enemy+30");
    }

    public void HideActionAmount() => _badge.SceneObject.SetActive(false);

    protected override void Build()
    {
        this.AsRow(10, "row").Padding = new(10, 8, 0, 0);
        _frame = Shape.New<Image>("Frame", "tile", this).Size(48, 48);
        (_frame.Enabled, _frame.RaycastTarget) = (false, false);
        _sign = Sign("coin", "gold", _frame, Align.MiddleCenter, 0, 0, 48);
        _amount = Text("", "number", this).Grow();
        _timer = Text("", "caption", this).In("cyan+45");
        _timer.SceneObject.SetActive(false);
        _more = Shape.New<Button>("More", "button.more", this);
        Sign("plus", "white", _more, Align.MiddleCenter, 0, 0, 34);
        _more.Clicked.Add(() => OnPlusTapped?.Invoke());
        this.Tell(() => OnTapped?.Invoke()).Tap(() => OnCheatTapped?.Invoke());
        _badge = Panel("pill", this, Align.LowerCenter, 0, -40, 130, 44).RectTransform;
        _badge.SceneObject.Add<LayoutElement>().Ignore = true;
        _action = Text("", "number.center", _badge, Align.MiddleCenter, 0, 0, 120, 40, Align.MiddleCenter);
        HideActionAmount();
    }

    protected override void OnLateFrame()
    {
        if (_gains.Count == 0) return;
        Write();
        TellWhetherItCounts();
        var now = Clock.RealNow;
        foreach (var gain in _gains.FindAll(it => now >= it.Start + it.Duration)) End(gain);
    }

    /// <summary>A hidden counter ends all gains, as their callers would wait in vain.</summary>
    protected override void OnDisabled()
    {
        EndGains();
        _hiddenAmount = 0;
    }

    /// <summary>Tells when the counter begins and ends to count up. Gains that are still flying don't count yet.</summary>
    private void TellWhetherItCounts()
    {
        if (_isCounting == _gains.Exists(static it => Clock.RealNow >= it.Start)) return;
        _isCounting = !_isCounting;
        _amount.In(_isCounting ? "gold+30" : "text");
        (_isCounting ? OnCountUpStarted : OnCountUpFinished)?.Invoke();
    }

    private void End(Gain gain)
    {
        if (!_gains.Remove(gain)) return;
        // When the counter was hidden meanwhile, nothing is left out any more.
        _hiddenAmount = Math.Max(0, _hiddenAmount - gain.Amount);
        Write();
        TellWhetherItCounts();
        gain.OnFinished?.Invoke();
    }

    private void EndGains()
    {
        foreach (var gain in _gains.ToArray()) End(gain);
    }

    private void Write()
    {
        _shownOfGains = _gains.Sum(static gain => gain.Counted);
        // The player may have spent the gain before it has arrived.
        _currentlyDisplayedAmount = _realAmount - Math.Clamp(StillHidden, 0, Math.Max(0, _realAmount));
        var text = _getMaxAmount?.Invoke() is { } max and >= 0 ? $"{_currentlyDisplayedAmount}/{max}"
            : KalnLocalization.Resources.FormatAmount(_currentlyDisplayedAmount);
        if (text == _amount.Text) return;
        _amount.Text = text;
        Fit();
    }

    /// <summary>Adapts the width to the text, in steps, so that neighbouring counters don't move while the number changes.</summary>
    private void Fit()
    {
        const float Step = 16, Others = 94, Plus = 60;
        var needed = _amount.PreferredSize.X + (_timer.Text == "" ? 0 : _timer.PreferredSize.X + 10) + Others + (OnPlusTapped == null ? 0 : Plus);
        var width = MathF.Max(LeastWidth, MathF.Ceiling(needed / Step) * Step);
        if (width == _width) return;
        _width = width;
        this.Size(width, Height);
    }

    /// <summary>Shows the icon of a resource, for counters whose resource changes with the season.</summary>
    internal void ShowSign(ResourceType type) => (_sign.Sprite, _sign.Color) = RewardWidget.SignOf(type);

    internal static (Sprite Sprite, Color Color) PictureOf(ResourceBarContentType type) => TypeOf(type) is { } resource ? RewardWidget.SignOf(resource) : type switch
    {
        ResourceBarContentType.Stamina => RewardWidget.EnergySign,
        ResourceBarContentType.ItemAscension => RewardWidget.PictureOf(Reward.ForResource(ResourceCategory.ItemAscensionResource, nameof(Rarity.Rare), 1)),
        ResourceBarContentType.SeasonalEventCurrency => RewardWidget.SignOf(KalnMeta.ResourceType.seasonalEventCurrency1yAnniversary),
        _ => (Art.ThingArt.Get("token", "own"), Color.White),
    };

    /// <summary>Null for counters that don't show a plain resource.</summary>
    internal static ResourceType? TypeOf(ResourceBarContentType type) => type.ToResourceType() ?? type switch
    {
        ResourceBarContentType.Requisitions => KalnMeta.ResourceType.summoningToken, ResourceBarContentType.MachinesOfWarAmmo => KalnMeta.ResourceType.machinesOfWarAmmo,
        ResourceBarContentType.GuildXp => KalnMeta.ResourceType.guildXp, ResourceBarContentType.UnitResetToken => KalnMeta.ResourceType.unitResetToken,
        _ => (KalnMeta.ResourceType?)null,
    };
}
