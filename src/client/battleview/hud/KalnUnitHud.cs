#nullable disable annotations // no camera before the unit is shown
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The bars above a unit. They follow it, and tell what an attack would do.</summary>
public sealed class KalnUnitHud : PoolableWidget
{
    private const float Width = 112, BelowHeadVerticalPosition = -46, AboveHeadVerticalPosition = 96, FadeSpeed = 4;

    private RectTransform _bars;
    private CanvasGroup _fader;
    private UnitBar _healthBar, _armorBar, _shieldBar, _fixedArmorBar;
    private TextLabel _damageText;
    private Camera _gameCamera;
    private Transform _unitTransform;
    private Vector3 _previousUnitPosition, _previousCameraPosition;
    private bool _isFriendlyPlayer, _hasHealth, _hasArmor, _hasFixedArmor, _hasShield, _shieldIsFriendly, _isShowingDamagePrediction;
    private float _fadeDirection;

    public static void ClearStaticPool() { }

    /// <summary>Called once, when the widget is made.</summary>
    internal void Build()
    {
        var root = Shape.New<RectTransform>("Bars", "", this);
        _bars = At(root, Align.MiddleCenter, 0, 0, Width, 60);
        _fader = root.SceneObject.Add<CanvasGroup>();
        _shieldBar = new(_bars, "bar.fill.pale", 11);
        _fixedArmorBar = new(_bars, "bar.fill.pale", 7);
        _armorBar = new(_bars, "bar.fill.gold", 11);
        _healthBar = new(_bars, "bar.fill", 15);
        _damageText = Text("", "number.center", _bars, Align.LowerCenter, 0, -44, Width, 40, Align.MiddleCenter);
        ResetToDefault();
    }

    public void Init(Camera gameCamera, Transform unitTransform)
    {
        (_gameCamera, _unitTransform, _previousUnitPosition) = (gameCamera, unitTransform, new(float.MaxValue));
        DisplayAtFeet();
    }

    public void InitNumMembers(int members) => _healthBar.Members = members;

    // Health
    public void InitHealth(int maxHealth, bool isFriend)
    {
        _healthBar.Init(maxHealth);
        ChangeOwner(isFriend);
        UpdateHasHealth(maxHealth);
    }

    public void UpdateMaxHealth(int maxHealth)
    {
        _healthBar.UpdateMax(maxHealth);
        UpdateHasHealth(maxHealth);
    }

    public void UpdateHasHealth(int maxHealth) => Show(ref _hasHealth, maxHealth > 0);
    public void ChangeRemainingHealth(int health) => _healthBar.UpdateValue(health, !_isShowingDamagePrediction);

    public void ChangeOwner(bool isFriend)
    {
        _isFriendlyPlayer = isFriend;
        _healthBar.Paint(isFriend ? "own" : "enemy");
    }

    // Armour
    public void InitArmor(int maxArmor, DamageType armorType)
    {
        _armorBar.Init(maxArmor);
        _armorBar.Paint(armorType switch { DamageType.Physical => "gold", DamageType.Magical => "violet", _ => "text" });
        UpdateHasArmor(maxArmor);
    }

    public void UpdateMaxArmor(int maxArmor)
    {
        UpdateHasArmor(maxArmor);
        if (_hasArmor) _armorBar.UpdateMax(maxArmor);
    }

    public void UpdateHasArmor(int maxArmor) => Show(ref _hasArmor, maxArmor > 0);

    public void ChangeRemainingArmor(int armor)
    {
        if (_hasArmor) _armorBar.UpdateValue(armor, !_isShowingDamagePrediction);
    }

    /// <param name="scaleValue">What fills the bar: the most that any unit has.</param>
    public void InitFixedArmor(int value, int scaleValue) => UpdateFixedArmor(value, 0, scaleValue);

    public void UpdateFixedArmor(int value, int modification, int scaleValue)
    {
        UpdateHasFixedArmor(value, modification);
        _fixedArmorBar.Init(Math.Max(1, scaleValue), withDividers: false);
        _fixedArmorBar.UpdateValue(value + modification, true);
    }

    public void UpdateHasFixedArmor(int value, int modification) => Show(ref _hasFixedArmor, value > 0 || value + modification > 0);

    // A hostile shield hides what lies behind it.
    public void InitShield(int maxShield)
    {
        _shieldBar.Init(maxShield);
        PaintShield();
        Show(ref _hasShield, maxShield > 0);
    }

    public void UpdateMaxShield(int maxShield) => _shieldBar.UpdateMax(maxShield);

    public void ChangeRemainingShield(int shield)
    {
        _shieldBar.UpdateValue(shield, !_isShowingDamagePrediction);
        Show(ref _hasShield, shield > 0);
    }

    public void UpdateShieldIsFriendly(bool isFriendly)
    {
        PaintShield();
        Show(ref _shieldIsFriendly, isFriendly);
    }

    public void UpdateRemainingShieldTurns(int? remainingTurns) { }

    // Prediction: certain loss is dark, what may be lost as well is pale
    public void ShowPrediction(DamagePredictionResult damagePrediction)
    {
        _isShowingDamagePrediction = true;
        _healthBar.ShowPrediction(damagePrediction.CurrentHealth, damagePrediction.HealthDamageWithBlock.Min, damagePrediction.AccurateHealthDamage.Max);
        if (_hasArmor) _armorBar.ShowPrediction(damagePrediction.CurrentArmor, damagePrediction.ArmorDamageWithBlock.Min, damagePrediction.AccurateArmorDamage.Max);
        if (_hasShield) _shieldBar.ShowPrediction(damagePrediction.CurrentShield, damagePrediction.ShieldDamageWithBlock.Min, damagePrediction.AccurateShieldDamage.Max);
        _damageText.SceneObject.SetActive(true);
        _damageText.Text = $"{(float)damagePrediction.CalculateProbabilisticDamage():0}";
        _damageText.Color = Theme.Color(damagePrediction.WillBeKill ? "enemy+35" : "text");
    }

    public void HidePrediction()
    {
        _isShowingDamagePrediction = false;
        foreach (var bar in (UnitBar[])[_healthBar, _armorBar, _shieldBar]) bar.HidePrediction();
        _damageText.SceneObject.SetActive(false);
    }

    public void DisplayAboveHead()
    {
        Transform.SiblingIndex = int.MaxValue;
        MoveTo(AboveHeadVerticalPosition);
    }

    public void DisplayAtFeet() => MoveTo(BelowHeadVerticalPosition);
    public void ShowHealthAndArmorBar() => _fadeDirection = FadeSpeed;
    public void HideHealthAndArmorBar(float speed) => _fadeDirection = -FadeSpeed * speed;

    public override void ReturnToPool()
    {
        ResetToDefault();
        base.ReturnToPool();
    }

    protected override void OnLateFrame()
    {
        if (_fadeDirection != 0)
        {
            _fader.Alpha = Math.Clamp(_fader.Alpha + _fadeDirection * Clock.Delta, 0, 1);
            if (_fader.Alpha is 0 or 1) _fadeDirection = 0;
        }
        if (_gameCamera == null || _unitTransform == null) return;
        var (unit, camera) = (_unitTransform.Position, _gameCamera.Transform.Position);
        if (Vector3.DistanceSquared(unit, _previousUnitPosition) < 1e-6f && Vector3.DistanceSquared(camera, _previousCameraPosition) < 1e-6f) return;
        (_previousUnitPosition, _previousCameraPosition) = (unit, camera);
        var at = _gameCamera.WorldToViewport(unit);
        RectTransform.AnchoredPosition = (new Vector2(at.X, at.Y) - new Vector2(0.5f)) * ((RectTransform)Transform.Parent!).Rect.Size;
    }

    private void MoveTo(float y) => _bars.AnchoredPosition = new(0, y);

    private void PaintShield() => _shieldBar.Paint(_shieldIsFriendly ? "cyan" : _isFriendlyPlayer ? "enemy" : "own");

    private void Show(ref bool flag, bool isOn)
    {
        flag = isOn;
        var isCovered = _hasShield && !_shieldIsFriendly;
        var y = 0f;
        foreach (var (bar, isShown) in ((UnitBar, bool)[])[(_shieldBar, _hasShield), (_fixedArmorBar, _hasFixedArmor), (_armorBar, _hasArmor && !isCovered), (_healthBar, _hasHealth && !isCovered)])
            y = bar.Place(isShown, y);
    }

    private void ResetToDefault()
    {
        (_gameCamera, _unitTransform, _fadeDirection) = (null, null, 0);
        _hasHealth = _hasArmor = _hasShield = _shieldIsFriendly = _isFriendlyPlayer = _isShowingDamagePrediction = false;
        Show(ref _hasFixedArmor, false);
        _fader.Alpha = 1;
        _damageText.SceneObject.SetActive(false);
    }
}

/// <summary>One bar: what is left, cut into steps of ten or into the members of a squad.</summary>
internal sealed class UnitBar
{
    private const int ValuePerSegment = 10, MaxSegments = 20;
    private const float Gap = 1, LeastShare = 0.03f;

    private readonly Image _frame, _lost, _uncertain, _fill;
    private readonly RectTransform _segments;
    private readonly float _height;
    private int _max, _value;
    private bool _withDividers = true;

    public UnitBar(RectTransform parent, string style, float height)
    {
        _height = height;
        _frame = Panel("bar", parent, Align.UpperCenter, 0, 0, parent.SizeDelta.X, height);
        _lost = Part("Lost", "bar.fill.pale");
        _uncertain = Part("Uncertain", style);
        _fill = Part("Fill", style);
        _segments = Shape.New<RectTransform>("Segments", "", _frame).Stretch(2, 2, 2, 2);
        HidePrediction();

        Image Part(string name, string look) => Shape.New<Image>(name, look, _frame).Stretch(2, 2, 2, 2);
    }

    public int Members { get; set; } = 1;

    public void Init(int max, bool withDividers = true)
    {
        _withDividers = withDividers;
        _value = max;
        UpdateMax(max);
    }

    public void UpdateMax(int max)
    {
        var hasChanged = max != _max;
        _max = max;
        Fill();
        if (hasChanged) Divide();
    }

    public void UpdateValue(int value, bool updateVisuals)
    {
        _value = value;
        if (updateVisuals) Fill();
    }

    /// <summary>What surely stays is bright, what may go is dimmed, what will go is pale.</summary>
    public void ShowPrediction(int current, int minDamage, int maxDamage)
    {
        SetShare(_lost, current);
        SetShare(_uncertain, current - minDamage);
        SetShare(_fill, current - maxDamage);
        _lost.SceneObject.SetActive(true);
        _uncertain.SceneObject.SetActive(minDamage != maxDamage);
    }

    public void HidePrediction()
    {
        Fill();
        _lost.SceneObject.SetActive(false);
        _uncertain.SceneObject.SetActive(false);
    }

    public void Paint(string color)
    {
        _fill.Color = Theme.Color(color);
        _uncertain.Color = Color.Black.Mix(_fill.Color, 0.6f);
    }

    /// <returns>Where the next bar goes.</returns>
    public float Place(bool isShown, float y)
    {
        _frame.SceneObject.SetActive(isShown);
        if (!isShown) return y;
        _frame.RectTransform.AnchoredPosition = new(0, y);
        return y - _height - Gap;
    }

    private void Fill() => SetShare(_fill, Math.Max(_value, (int)MathF.Ceiling(_max * LeastShare)));
    private void SetShare(Image part, int value) => part.RectTransform.AnchorMax = new(_max < 1 ? 0 : (float)Math.Clamp(value, 0, _max) / _max, 1);

    private void Divide()
    {
        foreach (var divider in _segments) EngineObject.Destroy(divider.SceneObject);
        var count = Members > 1 ? Members : Math.Min(_max / ValuePerSegment, MaxSegments);
        if (!_withDividers) return;
        for (var i = 1; i < count; i++)
        {
            var line = Shape.New<Image>("Divider", "", _segments);
            (line.Sprite, line.Color) = (Sprite.White, Theme.Color("ink"));
            (line.RectTransform.AnchorMin, line.RectTransform.AnchorMax) = (new((float)i / count, 0), new((float)i / count, 1));
            (line.RectTransform.AnchoredPosition, line.RectTransform.SizeDelta) = (default, new(Members > 1 ? 3 : 1, 0));
        }
    }
}

/// <summary>The layer of all units' bars, below the rest of the interface.</summary>
public sealed class KalnUnitHudsContainer : Behaviour
{
    private const int Order = -10;

    private readonly Stack<KalnUnitHud> _free = [];

    /// <param name="yOffset">For tall models.</param>
    public KalnUnitHud GetNewUnitHud(float yOffset)
    {
        if (!_free.TryPop(out var hud) || hud == null)
        {
            hud = Shape.New<RectTransform>("UnitHud", "", this).SceneObject.Add<KalnUnitHud>();
            hud.Build();
        }
        hud.SceneObject.SetActive(true);
        hud.RectTransform.Pivot = new(0.5f, 0.5f - yOffset / 100);
        var used = hud;
        hud.OnReturned = () =>
        {
            if (used == null) return;
            used.SceneObject.SetActive(false);
            _free.Push(used);
        };
        return hud;
    }

    public void SetHealthBarsVisibility(bool visible) => Get<Canvas>()!.Enabled = visible;
    public void Hide() { }

    protected override void OnCreated()
    {
        SceneObject.Add<Canvas>().SortingOrder = Order;
        SceneObject.Add<CanvasScaler>().Expand = true;
    }
}
