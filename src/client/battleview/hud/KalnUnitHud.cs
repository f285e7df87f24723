using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>How a forecast relates to the next tap: it comes true at once, after a further step or after a question, it helps the unit, or hurts the player's own side.</summary>
public enum PredictionReach { AtOnce, AfterStep, Asks, Helps, HurtsOwn }

/// <summary>The parts of a unit on the board from which players recognise its state.</summary>
public enum UnitSign { Face, Bar, Forecast }

/// <summary>The bars of a unit, which follow it on the screen. They also show the forecast of an attack.</summary>
[FrameOrder(100)]
public sealed class KalnUnitHud : PoolableWidget, IOverUnit
{
    internal const float NumberSize = 32, ChanceSize = 25, PlateLine = 29;
    private const float PlateNumber = 34, LeastMove = 1e-6f, FadeInStart = 0.01f, FadeOutStart = 0.99f, PlateEdge = 4, PlateGap = 2, PanelEdge = 12, FaceInWorld = 1,
        LostSeenFor = 1.3f, WithHat = 1.6f, ReturnPerSecond = 6, LeastPlate = 0.6f, LargestInNarrow = 0.85f, NearlyWhole = 0.1f, LeastLeap = 0.6f;

    /// <summary>How far a forecast goes aside at most, in parts of the way on which it still touches its own bars, in so many steps, and what each costs. How far arms reach beside a face, in widths of it.</summary>
    private const float MostAside = 0.7f, ForAside = 0.01f, OfArms = 0.6f;
    private const int StepsAside = 6;

    /// <summary>How far below the middle of a head its face ends, in widths of the face. Large heads that look down have their eyes low.</summary>
    private const float ToChin = 0.65f;

    /// <summary>How much worse it is to cover faces and bars than bodies.</summary>
    private const float OverRead = 4;

    [ThreadStatic] private static Stack<KalnUnitInfoBarUnitEffectIcon>? _spareIcons;

    /// <summary>How wide the forecast may be, which is the room between the heads around it.</summary>
    private static float WidestPlate => BattleShape.IsWide ? 60 * UnitBarParts.Pixel : UnitBarParts.Width;

    private float PlateHeight => PredictionPlate.RectTransform.SizeDelta.Y * PredictionPlate.Transform.LocalScale.Y;

    /// <summary>The number of signs at the bars, one for each end.</summary>
    private const int MostSigns = 2;

    /// <summary>The size of the signs, and how far they are from the middle of the bars. The triangle of danger and the turns of a shield are larger.</summary>
    internal const float SignSize = 16 * UnitBarParts.Pixel, TurnsSize = 19 * UnitBarParts.Pixel, DangerSize = 20 * UnitBarParts.Pixel;
    private const float SignAside = 23.5f * UnitBarParts.Pixel, SignRise = 7 * UnitBarParts.Pixel, DangerRise = UnitBarParts.Pixel;

    internal RectTransform healthAndArmorBarContainer = null!, UnitHUDContainer = null!, _unitEffectsContainer = null!, SignRow = null!;
    internal CanvasGroup healthAndArmorCanvasGroup = null!, WayGroup = null!;
    internal ClipPlayer _fade = null!;
    internal HealthBarWithPrediction healthBar = null!, armorBar = null!, fixedArmorBar = null!, shieldBar = null!;
    internal GroupHealthBarWithPrediction groupUnitHealthBar = null!;
    internal HealthBarBuff fixedArmorBarBuff = null!;
    internal TimelinePlayer healthBarGlowTimeline = null!, armorBarGlowTimeline = null!, shieldBarGlowTimeline = null!;
    internal Sprite? magicalDamageSprite, physicalDamageSprite, helpSprite, weakenSprite, warningSprite;
    internal Image damageTypeIcon = null!, ArmorSprite = null!, ShieldSprite = null!;
    internal TextLabel damageText = null!, chanceText = null!, shieldText = null!, strikersText = null!;
    internal SceneObject DamagePredictionContainer = null!, GuaranteedKillIndicator = null!, GuaranteedOverkillIndicator = null!,
        AboveHeadPanel = null!, BossSign = null!, LeaderSign = null!, StepSign = null!, FireSign = null!, CriticalSign = null!, BlockSign = null!, ShieldSign = null!, ThreatSign = null!, StrikersSign = null!, TurnsSign = null!, RiseSign = null!;
    internal Image PredictionPlate = null!;
    internal Image[] StateBadges = [];
    internal KalnUnitInfoBarUnitEffectIcon _unitEffectIconTemplate = null!;
    internal Color Player0HealthColor, Player1HealthColor, PhysicalArmorColor, MagicalArmorColor, UniversalArmorColor, ShieldColor;
    internal float AboveHeadVerticalPosition = 200, BarSpacing = UnitBarParts.Pixel;

    private int _numMembers = 1, _strikers;
    private int? _shieldTurns;
    private bool _hasHealth, _hasArmor, _hasFixedArmor, _hasOtherArmor, _hasShield, _shieldIsFriendly, _isShowingDamagePrediction, _mayBeCritical, _isThreatened, _isPlainBlow, _needsStep, _seeksRoom, _isWhole = true, _isPointedAt, _isAimedAt, _isBoss, _isLeader;
    private Camera? _gameCamera;
    private RectTransform _hudRect = null!;
    private Transform? _unitTransform, _head;
    private float _barsHeight, _faceInWorld;
    private AHealthBarWithPrediction _activeHealthBar = null!;
    private int _health, _healthBefore;
    private float _lostFor;
    private Vector3 _previousUnitPosition, _previousCameraPosition, _headAtRest;

    /// <summary>The size of the canvas and of the visible part of the world.</summary>
    private Vector2 _previousPicture;
    private readonly List<KalnUnitInfoBarUnitEffectIcon> _unitEffectImages = [];

    /// <summary>Whether the health bar is divided into steps.</summary>
    public bool ShowSegments { get; set; } = true;
    public RectTransform Bars => healthAndArmorBarContainer;
    public float ContainerScale => healthAndArmorBarContainer.LocalScale.X;

    /// <summary>The lower end of the bars. In a wide window the heads of those in front stand beside it. In a narrow one they stand directly below, and on higher ground reach farther up.</summary>
    private static float BelowHeadVerticalPosition => UnitBarParts.Pixel * (BattleShape.IsWide ? -40 : -27);

    /// <summary>Whether the unit is on its way, or has leapt at somebody or been thrown back while its tile and its bars stay.</summary>
    internal bool IsPassing { get; private set; }

    /// <summary>Where the unit's head is seen, with its hat; null for units without a face.</summary>
    internal Rect? Head => _gameCamera != null && _head != null && FindFace(_gameCamera, _head) is var face ? face with { Height = face.Height * WithHat } : null;

    /// <summary>How far the figure stands off the middle of its place, in the world.</summary>
    public Vector3 Aside { get; internal set; }

    private bool IsCaptive => _hasShield && !_shieldIsFriendly;
    private bool IsAtFeet => _gameCamera != null && !AboveHeadPanel.ActiveSelf && SceneObject.ActiveInHierarchy;

    /// <summary>Releases the icons that all units share. Otherwise the pooled displays would keep them over all battles.</summary>
    public static void ClearStaticPool()
    {
        while (_spareIcons?.TryPop(out var icon) == true)
            if (icon != null) Destroy(icon.SceneObject);
    }

    public void Init() => ResetToDefault();

    /// <param name="head">The head of the unit; null for units without a face.</param>
    public void Init(Camera gameCamera, Transform unitTransform, Transform? head = null)
    {
        _head = head;
        _faceInWorld = head == null ? 0 : FaceInWorld * MathF.Min(1, head.WorldScale.Y);
        _headAtRest = head == null ? default : head.Position - unitTransform.Position;
        (_gameCamera, _unitTransform, _previousUnitPosition) = (gameCamera, unitTransform, new(float.MaxValue));
        // The lines in the bars are fitted to the window's pixels when the health is set, which is before the first frame.
        FitToPixels(_gameCamera);
        DisplayAtFeet();
    }

    /// <summary>Shows the crown or the flag of an important unit.</summary>
    public void ShowRank(bool isBoss, bool isLeader)
    {
        (_isBoss, _isLeader) = (isBoss, isLeader);
        PlaceSigns();
    }

    /// <summary>Shows the danger beside the bars, because the unit covers most of the mark on its tile.</summary>
    public void ShowAsThreatened(bool isThreatened)
    {
        _isThreatened = isThreatened;
        PlaceSigns();
    }

    /// <summary>Shows the number beside the bars, because units in front would hide it on the tile.</summary>
    public void ShowStrikers(int enemies)
    {
        _strikers = enemies;
        strikersText.Text = $"{enemies}";
        PlaceSigns();
    }

    /// <summary>Shows the signs of the unit's states among the others.</summary>
    internal void ShowStates(Art.StateSign?[] states)
    {
        for (var i = 0; i < StateBadges.Length; i++) StateBadges[i].Sprite = states[i] is { } state && state != null ? state.Badge : null;
        PlaceSigns();
    }

    /// <summary>
    /// Puts the most important signs on the ends of the bars. They are small and cover only the outermost part, as how much health is left has to be seen of everybody alike.
    /// The first one sits at the right, because the last health of a unit is at the left. A danger comes first, then the rank. The panel tells the others when the player looks at the unit. A forecast takes the place of all.
    /// Of a captive only a danger and the turns that the cage lasts are told: nothing else matters before it is free.
    /// </summary>
    private void PlaceSigns()
    {
        SignRow.SceneObject.SetActive(!DamagePredictionContainer.ActiveSelf);
        SignRow.AnchoredPosition = new(0, (SignSize - _barsHeight + BarSpacing) / 2 + SignRise);
        var signs = 0;
        Show(ThreatSign, _isThreatened);
        Show(StrikersSign, _strikers > 0 && !_isThreatened);
        Show(BossSign, _isBoss && !IsCaptive);
        Show(LeaderSign, _isLeader && !_isBoss && !IsCaptive);
        // The turns that a shield lasts say that there is one.
        var turns = _hasShield ? _shieldTurns : null;
        var told = turns == null ? null : Art.StateArt.Icon(Art.State.Shielded, Art.StateArt.ElementOf(Art.State.Shielded));
        foreach (var badge in StateBadges) Show(badge.SceneObject, badge.Sprite != null && badge.Sprite != told && !IsCaptive);
        shieldBar.UpdateRemainingTurns(turns);
        Show(TurnsSign, turns != null);
        // An effect may have the same picture as the state that it causes.
        foreach (var icon in _unitEffectImages) Show(icon.SceneObject, !IsCaptive && !Array.Exists(StateBadges, it => it.Sprite == icon.TraitImage.Sprite));

        void Show(SceneObject sign, bool isWanted)
        {
            sign.SetActive(isWanted && signs < MostSigns);
            if (sign.ActiveSelf) sign.Get<RectTransform>()!.AnchoredPosition = new(signs++ == 0 ? SignAside : -SignAside, sign == ThreatSign ? DangerRise : 0);
        }
    }

    public void SetCanvas(RectTransform hudRect) => _hudRect = hudRect;

    public void InitNumMembers(int members)
    {
        _numMembers = members;
        _activeHealthBar = members > 1 ? groupUnitHealthBar : healthBar;
        UpdateBarsActive();
    }

    // Health
    public void InitHealth(int maxHealth, bool isFriend)
    {
        (_health, _lostFor) = (maxHealth, 0);
        _activeHealthBar.Init(maxHealth, _numMembers, _hudRect, ContainerScale, ShowSegments);
        ChangeOwner(isFriend);
        UpdateHasHealth(maxHealth);
    }

    public void UpdateMaxHealth(int maxHealth)
    {
        _activeHealthBar.UpdateMax(maxHealth);
        UpdateHasHealth(maxHealth);
        Replay(healthBarGlowTimeline);
    }

    public void UpdateHasHealth(int maxHealth)
    {
        _hasHealth = maxHealth > 0;
        UpdateBarsActive();
    }

    public void ChangeRemainingHealth(int health)
    {
        _activeHealthBar.UpdateValue(health, !_isShowingDamagePrediction);
        var before = _health;
        _health = health;
        if (_isShowingDamagePrediction || health >= before) return;
        // For several hits in a row the whole loss is shown.
        if (_lostFor <= 0) _healthBefore = before;
        _lostFor = LostSeenFor;
        _activeHealthBar.ShowLost(_healthBefore);
    }

    public void ChangeOwner(bool isFriend) => _activeHealthBar.SetForegroundColor(isFriend ? Player0HealthColor : Player1HealthColor);

    // Armour
    public void InitArmor(int maxArmor, DamageType armorType)
    {
        armorBar.Init(maxArmor, 1, _hudRect, ContainerScale, true);
        armorBar.SetForegroundColor(ArmorSprite.Color = armorType switch
        {
            DamageType.Physical => PhysicalArmorColor,
            DamageType.Magical => MagicalArmorColor,
            DamageType.Universal => UniversalArmorColor,
            _ => default,
        });
        UpdateHasArmor(maxArmor);
    }

    public void UpdateMaxArmor(int maxArmor)
    {
        UpdateHasArmor(maxArmor);
        if (!_hasArmor) return;
        armorBar.UpdateMax(maxArmor);
        Replay(armorBarGlowTimeline);
    }

    public void UpdateHasArmor(int maxArmor)
    {
        _hasArmor = maxArmor > 0;
        UpdateBarsActive();
    }

    public void ChangeRemainingArmor(int armor)
    {
        if (_hasArmor) armorBar.UpdateValue(armor, !_isShowingDamagePrediction);
    }

    // Fixed armour. The length of the bar shows its amount compared with all other units
    public void InitFixedArmor(int value, int scaleValue)
    {
        UpdateHasFixedArmor(value, 0);
        fixedArmorBar.Init(value, 1, _hudRect, ContainerScale, false);
        UpdateFixedArmor(value, 0, scaleValue);
    }

    /// <param name="scaleValue">The value for a full bar, which is the highest one of all units.</param>
    public void UpdateFixedArmor(int value, int modification, int scaleValue)
    {
        UpdateHasFixedArmor(value, modification);
        if (!_hasFixedArmor) return;
        ChangeFixedArmor(value);
        fixedArmorBar.UpdateMax(value);
        var total = modification >= 1 ? value + modification : value;
        var wanted = (float)total / Math.Max(scaleValue, 1);
        var applied = fixedArmorBar.UpdateScale(wanted);
        fixedArmorBar.ClearSegments();
        var span = total * applied / wanted;
        if (value >= 1 && modification >= 1) fixedArmorBar.AddSegmentAtPercent(value / span);
        fixedArmorBarBuff.Show(modification >= 1 ? (span - total + modification) / span : applied / wanted * modification / span);
    }

    /// <summary>Changes the value. The picture follows with the next update.</summary>
    public void ChangeFixedArmor(int value)
    {
        if (_hasFixedArmor) fixedArmorBar.UpdateValue(value, false);
    }

    public void UpdateHasFixedArmor(int value, int modification)
    {
        (_hasFixedArmor, _hasOtherArmor) = (value > 0 || value + modification > 0, modification != 0);
        UpdateBarsActive();
    }

    // Shield. An enemy's shield hides the other bars
    public void InitShield(int maxShield)
    {
        _hasShield = maxShield > 0;
        UpdateBarsActive();
        if (!_hasShield) return;
        shieldBar.Init(maxShield, 1, _hudRect, ContainerScale, true);
        TintShield();
    }

    public void UpdateMaxShield(int maxShield)
    {
        shieldBar.UpdateMax(maxShield);
        Replay(shieldBarGlowTimeline);
    }

    public void ChangeRemainingShield(int shield)
    {
        _hasShield = shield > 0;
        UpdateBarsActive();
        if (_hasShield) shieldBar.UpdateValue(shield, !_isShowingDamagePrediction);
    }

    public void UpdateShieldIsFriendly(bool isFriendly)
    {
        _shieldIsFriendly = isFriendly;
        UpdateBarsActive();
        TintShield();
    }

    public void UpdateRemainingShieldTurns(int? remainingTurns)
    {
        _shieldTurns = remainingTurns;
        PlaceSigns();
    }

    // Forecasts
    /// <param name="criticalChance">The chance of a critical hit in percent.</param>
    public void ShowPrediction(DamagePredictionResult damagePrediction, PredictionReach reach = PredictionReach.AtOnce, int criticalChance = 0, int mostIfCritical = 0)
    {
        (_isShowingDamagePrediction, _lostFor) = (true, 0);
        _activeHealthBar.ShowPrediction(damagePrediction.CurrentHealth, damagePrediction.HealthDamageWithBlock.Min, damagePrediction.AccurateHealthDamage.Max);
        if (_hasArmor) armorBar.ShowPrediction(damagePrediction.CurrentArmor, damagePrediction.ArmorDamageWithBlock.Min, damagePrediction.AccurateArmorDamage.Max);
        if (_hasShield) shieldBar.ShowPrediction(damagePrediction.CurrentShield, damagePrediction.ShieldDamageWithBlock.Min, damagePrediction.AccurateShieldDamage.Max);

        damageTypeIcon.Sprite = damagePrediction.DamageType == DamageType.Magical ? magicalDamageSprite : physicalDamageSprite;
        var (kills, overkills) = (damagePrediction.WillBeKill, damagePrediction.WillBeOverkill());
        var (health, shield) = (damagePrediction.CurrentHealth, damagePrediction.CurrentShield);
        var intoShield = (Math.Min(shield, damagePrediction.ShieldDamage.Min), Most: Math.Min(shield, damagePrediction.ShieldDamage.Max));
        var (least, most) = (Math.Min(health, damagePrediction.HealthDamageWithBlock.Min), Math.Min(health, damagePrediction.HealthDamage.Max));
        var blockChance = least < Math.Min(health, damagePrediction.HealthDamage.Min) ? damagePrediction.DefaultBlockScenario.Probability : 0;
        if (TellsOfBlock(blockChance, intoShield.Most)) least = Math.Min(health, damagePrediction.HealthDamage.Min);
        var mark = blockChance > 0 ? blockChance : least >= health ? 0 : criticalChance;
        if (blockChance == 0 && mark > 0) most = Math.Max(most, mostIfCritical);
        ShowPlate(HudTexts.Range(kills ? health : least, most), intoShield, reach, kills && !overkills, kills && overkills, mark, isBlock: blockChance > 0);
    }

    /// <summary>
    /// Whether the forecast names the chance of a block separately. Then its numbers are those of a hit that isn't blocked, since a range from 0 to the full damage would say little.
    /// </summary>
    private static bool TellsOfBlock(int chance, int intoShield) => chance > 0 && intoShield == 0;

    /// <summary>Shows the forecast of an ability, from the least to the greatest effect.</summary>
    /// <param name="isEnemy">Whether the unit is an enemy of the acting one. Then an effect that does no damage is no help.</param>
    /// <param name="criticalChance">The chance of a critical hit in percent, which would take more than the forecast says.</param>
    /// <param name="blockChance">The chance of a block for each hit, in percent.</param>
    public void ShowForecast(UnitForecast forecast, PredictionReach reach, bool isEnemy = false, int criticalChance = 0, int blockChance = 0)
    {
        var isWeakened = isEnemy && !forecast.IsHurt && forecast.Least >= 0;
        (_isShowingDamagePrediction, _lostFor) = (true, 0);
        if (forecast.IsHurt)
        {
            _activeHealthBar.ShowPrediction(forecast.Health, forecast.OfHealth.Least, forecast.OfHealth.Most);
            if (_hasShield) shieldBar.ShowPrediction(forecast.Shield, forecast.OfShield.Least, forecast.OfShield.Most);
        }
        var (least, most) = forecast.IsHurt ? forecast.OfHealth : (-forecast.Most, -forecast.Least);
        // For a unit of the player's own side the forecast includes the blocked hits.
        if (!forecast.IsHurt || reach == PredictionReach.HurtsOwn || forecast.LeastUnlessBlocked <= least) blockChance = 0;
        if (TellsOfBlock(blockChance, forecast.OfShield.Most)) least = forecast.LeastUnlessBlocked;
        // Where the chance of a critical hit stands beside the range, the range includes it.
        if (forecast.IsHurt && !forecast.WillFall && blockChance == 0 && criticalChance > 0) most = Math.Max(most, forecast.MostIfCritical);
        damageTypeIcon.Sprite = isWeakened ? weakenSprite : !forecast.IsHurt ? helpSprite : reach == PredictionReach.HurtsOwn ? warningSprite : physicalDamageSprite;
        ShowPlate(
            most == 0 && !forecast.IsHurt && forecast.GetsAbilityBack ? HudTexts.Get("UI/BattleHUD_AbilityBack") : most == 0 && (!forecast.IsHurt || forecast.Health == 0) ? "" : HudTexts.Range(least, most), forecast.IsHurt ? forecast.OfShield : default,
            forecast.IsHurt || forecast.MayBurn || isWeakened ? reach : PredictionReach.Helps,
            forecast.WillFall && !forecast.IsOverkill, forecast.WillDie && forecast.IsOverkill, forecast.WillFall ? 0 : blockChance > 0 ? blockChance : criticalChance, isBlock: blockChance > 0);
        if (forecast is { WillFall: true, MayRise: true })
        {
            RiseSign.SetActive(true);
            ArrangePlate();
        }
        if (forecast.MayBurn) ShowFireInPrediction();
    }

    /// <summary>Adds an icon to the forecast, because the ground may also start to burn and cause damage later.</summary>
    public void ShowFireInPrediction()
    {
        FireSign.SetActive(true);
        ArrangePlate();
    }

    public bool IsShowingDamagePrediction => _isShowingDamagePrediction;
    /// <summary>Whether the forecast says that the attack kills the unit for certain.</summary>
    public bool ShowsCertainDeath => DamagePredictionContainer.ActiveSelf && (GuaranteedKillIndicator.ActiveSelf || GuaranteedOverkillIndicator.ActiveSelf) && !RiseSign.ActiveSelf;

    /// <summary>The icon beside the skull, which tells whether the unit will stand up again, or whether it is an overkill.</summary>
    public (bool Rises, bool IsOverkill) AfterFall => DamagePredictionContainer.ActiveSelf ? (RiseSign.ActiveSelf, GuaranteedOverkillIndicator.ActiveSelf) : default;
    public bool IsForecastAt(Vector2 screenPoint) => DamagePredictionContainer.ActiveInHierarchy && PredictionPlate.RectTransform.Contains(screenPoint);

    /// <summary>The parts from which players recognise the unit and its state, in pixels of the screen: its face, its bars and the forecast.</summary>
    public IEnumerable<(UnitSign Sign, Rect Place)> Signs()
    {
        if (_gameCamera == null || _unitTransform == null || !SceneObject.ActiveInHierarchy || healthAndArmorCanvasGroup.Alpha < 0.5f) yield break;
        if (_head != null) yield return (UnitSign.Face, FindFace(_gameCamera, _head));
        foreach (var bar in (AHealthBarWithPrediction[])[shieldBar, armorBar, healthBar, groupUnitHealthBar])
            if (bar.SceneObject.ActiveInHierarchy) yield return (UnitSign.Bar, bar.RectTransform.OnScreen());
        if (DamagePredictionContainer.ActiveInHierarchy) yield return (UnitSign.Forecast, PredictionPlate.RectTransform.OnScreen());
    }

    private Rect FindFace(Camera camera, Transform head)
    {
        var (middle, half) = (camera.WorldToScreen(head.Position), _faceInWorld / 2 * Display.Size.Y / (2 * camera.Size));
        return new(middle.X - half, middle.Y - half, half * 2, half * 2);
    }

    /// <summary>Hides the bars while they would lie on the head of somebody else, because one of both is on its way.</summary>
    /// <param name="heads">The heads of all units, if any of them is on its way.</param>
    internal void MakeWay(List<(KalnUnitHud Of, Rect Place)> heads)
    {
        if (heads.Count == 0 && WayGroup.Alpha == 1) return;
        var bar = (IsCaptive ? shieldBar : _activeHealthBar).RectTransform.OnScreen();
        var isInWay = !_isShowingDamagePrediction
            && heads.Exists(it => it.Of != this && (IsPassing || it.Of.IsPassing) && it.Place is var head && head.X < bar.Max.X && head.Max.X > bar.X && head.Y < bar.Max.Y && head.Max.Y > bar.Y);
        // Most are past within a tenth of a second.
        WayGroup.Alpha = isInWay ? 0 : MathF.Min(1, WayGroup.Alpha + ReturnPerSecond * Clock.Delta);
    }

    /// <summary>Whether another figure covers this unit's face.</summary>
    internal bool IsHiddenBy(FigureCollider figure) => _head != null && _gameCamera != null && SceneObject.ActiveInHierarchy && figure.Hides(_head.Position, _gameCamera.Transform.Forward);

    /// <summary>Hats and horns belong to the face, so that nothing told of the unit lies over them.</summary>
    IEnumerable<Rect> IOverUnit.Places => Signs().Select(static it => it.Sign == UnitSign.Face ? it.Place with { Height = it.Place.Height * WithHat } : it.Place);

    public void HidePrediction()
    {
        _isShowingDamagePrediction = false;
        _activeHealthBar.HidePrediction();
        armorBar.HidePrediction();
        shieldBar.HidePrediction();
        DamagePredictionContainer.SetActive(false);
        UpdateBarsActive();
    }

    /// <summary>Draws the bars over those of all other units, with the whole forecast, until <see cref="DisplayAtFeet"/>.</summary>
    public void DisplayInFront()
    {
        Transform.SiblingIndex = int.MaxValue;
        _isAimedAt = true;
        FitPlate();
    }

    /// <summary>Moves the bars above the unit's head, so that neither a finger nor the units behind hide them.</summary>
    public void DisplayAboveHead()
    {
        DisplayInFront();
        MoveTo(true);
    }

    public void DisplayAtFeet()
    {
        _isAimedAt = false;
        FitPlate();
        MoveTo(false);
    }

    public void ShowHealthAndArmorBar() => Fade(FadeInStart, 1, 1);
    public void HideHealthAndArmorBar(float speed) => Fade(FadeOutStart, -speed, 0);

    /// <summary>Shows icons for the effects. Effects of the environment on all units have none.</summary>
    public void ShowUnitEffects(
        List<UnitEffectGroup> effectGroups, IReadOnlyDictionary<EntityId, UnitEffectState> effectStates, IEnumerable<UnitViewEffectState> viewUnitEffects)
    {
        ReturnIcons();
        foreach (var group in effectGroups.OrderBy(static it => UnitStates.StateOf(it.IconEffectType) ?? Art.State.Weaker))
        {
            var source = effectStates.GetValueOrDefault(group.EffectIds[0])?.SourceAbility?.TriggeredAbility;
            if (source is { } ability && StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(ability)) continue;
            var picture = UnitStates.StateOf(group.IconEffectType) is { } state ? Art.StateArt.Icon(state, UnitStates.ElementOf(group.IconEffectType)!.Value) : KalnVisuals.UnitEffectSprite(group.IconEffectType);
            if (TakeIcon(picture) is not { } icon) continue;
            icon.Show(group.IconEffectType, null, group.EffectIds[0], null, source is { } triggered ? triggered : (AbilityType?)null);
            icon.TraitImage.Sprite = picture;
        }
        foreach (var effect in viewUnitEffects)
        {
            var state = UnitStates.StateOf(effect.Type);
            var picture = Art.StateArt.Icon(state, Art.StateArt.ElementOf(state));
            if (TakeIcon(picture) is not { } icon) continue;
            icon.Show(effect.Type, null);
            icon.TraitImage.Sprite = picture;
        }
        DoLayout();
    }

    /// <summary>Hangs the forecast on the bars, where it leaves the whole figure free. It stands right on them where a finger covers this place, and in a narrow window, where the heads of those in front are.</summary>
    private void PlacePlate()
    {
        var plate = PredictionPlate.RectTransform;
        _seeksRoom = IsAtFeet && BattleShape.IsWide && DamagePredictionContainer.ActiveSelf;
        plate.AnchoredPosition = new(0, IsAtFeet && BattleShape.IsWide ? BarSpacing - _barsHeight : PlateHeight);
    }

    /// <summary>How much of a forecast that stands on the bars would lie on the unit's own face. Small and stout figures have theirs near the ground.</summary>
    /// <param name="bars">The upper end of the bars.</param>
    private float OnOwnFace(float bars)
    {
        if (BattleShape.IsWide || !DamagePredictionContainer.ActiveSelf || _gameCamera == null || _unitTransform == null || _head == null) return 0;
        // The second line, which a unit has while it is pointed at, doesn't move the bars.
        var line = PlateLine * PredictionPlate.Transform.LocalScale.Y;
        var chin = Vector3.Dot(_head.Position - _unitTransform.Position - Aside, _gameCamera.Transform.Up) - ToChin * _faceInWorld;
        return Math.Clamp(bars + line - chin * _hudRect.Rect.Height / (2 * _gameCamera.Size * ContainerScale), 0, line);
    }

    /// <summary>Moves a new forecast along its bars to the side where it covers the least of the neighbours in front.</summary>
    internal void FindRoom(IEnumerable<KalnUnitHud> all)
    {
        if (!_seeksRoom) return;
        _seeksRoom = false;
        var (plate, usual) = (PredictionPlate.RectTransform, PredictionPlate.RectTransform.OnScreen());
        var pixel = usual.Width / (plate.SizeDelta.X * plate.LocalScale.X);
        var most = (usual.Width + UnitBarParts.Width * pixel) / 2 * MostAside;
        List<(Rect Place, float Weight)> others = [];
        foreach (var other in all)
        {
            if (other == this) continue;
            var (face, bars) = (default(Rect?), default(Rect?));
            foreach (var (sign, place) in other.Signs())
            {
                others.Add((sign == UnitSign.Face ? place with { Height = place.Height * WithHat } : place, OverRead));
                if (sign == UnitSign.Face) face = place;
                else if (sign == UnitSign.Bar) bars = place;
            }
            if (face is { } head && bars is { } feet) others.Add((Rect.MinMax(new(head.X - OfArms * head.Width, feet.Max.Y), new(head.Max.X + OfArms * head.Width, head.Max.Y)), 1));
        }
        var (best, least) = (0f, float.MaxValue);
        for (var step = -StepsAside; step <= StepsAside; step++)
        {
            var aside = most * step / StepsAside;
            var cost = others.Sum(it => it.Weight * UnitRoom.Common(it.Place, usual with { X = usual.X + aside })) / (usual.Width * usual.Height) + ForAside * Math.Abs(step);
            if (cost < least) (best, least) = (aside, cost);
        }
        plate.AnchoredPosition = plate.AnchoredPosition with { X = best / pixel };
    }

    /// <summary>Shows the whole forecast of the unit that is pointed at or will be struck next. It is hardly wider than the bars, so that it fits between the heads of those in front.</summary>
    private void FitPlate()
    {
        var isWhole = _isPointedAt || _isAimedAt;
        if (_isWhole == isWhole) return;
        _isWhole = isWhole;
        if (!DamagePredictionContainer.ActiveSelf) return;
        ArrangeParts();
        PlacePlate();
    }

    /// <summary>Shows the whole forecast while the player points at the unit. The others, but for the one who is about to be struck, have only what decides.</summary>
    public void PointAt(bool isPointedAt)
    {
        if (_isPointedAt == isPointedAt) return;
        _isPointedAt = isPointedAt;
        FitPlate();
        if (isPointedAt) Transform.SiblingIndex = int.MaxValue;
    }

    public override void ReturnToPool()
    {
        ResetToDefault();
        base.ReturnToPool();
    }

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        Init();
    }

    protected override void Build() => KalnUnitHudView.Build(this);
    protected override void OnEnabled() => DoLayout();

    protected override void OnLateFrame()
    {
        if (_lostFor > 0 && (_lostFor -= Clock.ReadingDelta) <= 0) _activeHealthBar.HidePrediction();
        IsPassing = false;
        if (_gameCamera == null || _unitTransform == null) return;
        IsPassing = _head != null && Vector3.Distance(_head.Position - _unitTransform.Position, _headAtRest) > LeastLeap;
        var (unit, camera, picture) = (_unitTransform.Position + Aside, _gameCamera.Transform.Position, _hudRect.Rect.Size with { X = _hudRect.Rect.Size.X + _gameCamera.Size });
        if (Vector3.DistanceSquared(unit, _previousUnitPosition) <= LeastMove && Vector3.DistanceSquared(camera, _previousCameraPosition) <= LeastMove && picture == _previousPicture) return;
        // The bars are as wide as the unit, whatever the camera's distance.
        var pixel = FitToPixels(_gameCamera);
        if (picture != _previousPicture) DoLayout();
        IsPassing |= Vector3.DistanceSquared(unit, _previousUnitPosition) > LeastMove;
        (_previousUnitPosition, _previousCameraPosition, _previousPicture) = (unit, camera, picture);
        var at = _gameCamera.WorldToViewport(unit);
        var place = (new Vector2(at.X, at.Y) - new Vector2(0.5f)) * _hudRect.Rect.Size / pixel;
        healthAndArmorBarContainer.AnchoredPosition = new Vector2(MathF.Round(place.X), MathF.Round(place.Y)) * pixel;
    }

    /// <summary>Scales the bars with the figures. Where their thin borders are nearly as wide as whole pixels, they become exactly so, and stay sharp.</summary>
    /// <returns>The size of a pixel in canvas units.</returns>
    private float FitToPixels(Camera camera)
    {
        var pixel = _hudRect.Rect.Height / Display.Size.Y;
        var scale = UnitRoom.ScaleFor(camera, _hudRect.Rect.Height);
        var border = scale * UnitBarParts.Pixel / pixel;
        if (MathF.Round(border) is var whole and > 0 && MathF.Abs(whole / border - 1) < NearlyWhole) scale *= whole / border;
        healthAndArmorBarContainer.LocalScale = new(scale);
        return pixel;
    }

    /// <summary>Shows the forecast in front of the neighbours' bars, as wide as its content.</summary>
    /// <param name="intoShield">The damage to the shield. It is shown separately, because one sum would make a shield look like a weakness.</param>
    private void ShowPlate(string text, (int Least, int Most) intoShield, PredictionReach reach, bool kills, bool overkills, int chance = 0, bool isBlock = false)
    {
        DamagePredictionContainer.SetActive(true);
        Transform.SiblingIndex = int.MaxValue;
        damageText.Text = text;
        damageText.FontSize = PlateNumber;
        damageText.SceneObject.SetActive(text != "");
        _isPlainBlow = (damageTypeIcon.Sprite == physicalDamageSprite || damageTypeIcon.Sprite == magicalDamageSprite) && text != "";
        _needsStep = reach == PredictionReach.AfterStep;
        FireSign.SetActive(false);
        RiseSign.SetActive(false);
        ShieldSign.SetActive(intoShield.Most > 0);
        shieldText.SceneObject.SetActive(intoShield.Most > 0);
        shieldText.Text = HudTexts.Range(intoShield.Least, intoShield.Most);
        // With both numbers the forecast would cover the neighbours.
        if (intoShield.Most > 0) chance = 0;
        _mayBeCritical = chance > 0 && !isBlock;
        BlockSign.SetActive(chance > 0 && isBlock);
        chanceText.Text = Numbers.Percent(chance);
        GuaranteedKillIndicator.SetActive(kills);
        GuaranteedOverkillIndicator.SetActive(overkills);
        PredictionPlate.Style(reach switch { PredictionReach.AtOnce => "forecast.now", PredictionReach.Helps => "forecast.help", PredictionReach.HurtsOwn => "forecast.own", _ => "forecast" });
        ArrangePlate();
    }

    private void ArrangePlate()
    {
        ArrangeParts();
        UpdateBarsActive();
    }

    /// <summary>
    /// Arranges the parts of the forecast. All that only explains the number has a line of its own, which only the unit pointed at shows: the plate's colour tells whether the blow comes at once, and the range includes a critical hit.
    /// A block, which may save a life, always has its icon.
    /// </summary>
    private void ArrangeParts()
    {
        CriticalSign.SetActive(_mayBeCritical && _isWhole);
        chanceText.SceneObject.SetActive((_mayBeCritical || BlockSign.ActiveSelf) && _isWhole);
        StepSign.SetActive(_needsStep && _isWhole);
        // Without other reasons a number alone means a plain blow.
        damageTypeIcon.SceneObject.SetActive(!_isPlainBlow || _isWhole && (_needsStep || chanceText.SceneObject.ActiveSelf));
        ReadOnlySpan<RectTransform> number = [damageText.RectTransform, ShieldSign.Get<RectTransform>()!, shieldText.RectTransform, FireSign.Get<RectTransform>()!, GuaranteedKillIndicator.Get<RectTransform>()!,
            GuaranteedOverkillIndicator.Get<RectTransform>()!, RiseSign.Get<RectTransform>()!];
        ReadOnlySpan<RectTransform> reasons = [StepSign.Get<RectTransform>()!, damageTypeIcon.RectTransform, CriticalSign.Get<RectTransform>()!, BlockSign.Get<RectTransform>()!, chanceText.RectTransform];
        var hasTwoLines = _isWhole && Measure(number) > 0 && Measure(reasons) > 0;
        var width = hasTwoLines ? MathF.Max(Measure(number), Measure(reasons)) : Measure(number) + Measure(reasons);
        width = MathF.Max(width + 2 * PlateEdge - PlateGap, UnitBarParts.Width);
        var (line, start) = (hasTwoLines ? PlateLine / 2 : 0, (width + PlateGap) / 2);
        PredictionPlate.RectTransform.SizeDelta = new(width, hasTwoLines ? 2 * PlateLine : PlateLine);
        Arrange(reasons, start - (hasTwoLines ? Measure(reasons) : Measure(number) + Measure(reasons)) / 2, -line);
        Arrange(number, start - (hasTwoLines ? Measure(number) : Measure(number) - Measure(reasons)) / 2, line);
        PredictionPlate.Transform.LocalScale = new(Math.Clamp(WidestPlate / width, LeastPlate, BattleShape.IsWide ? 1 : LargestInNarrow));
    }

    /// <summary>Returns the length of a line, with a gap after each part.</summary>
    private static float Measure(ReadOnlySpan<RectTransform> parts)
    {
        var width = 0f;
        foreach (var part in parts)
        {
            if (!part.SceneObject.ActiveSelf) continue;
            if (part.SceneObject.Get<TextLabel>() is { } label) part.SizeDelta = part.SizeDelta with { X = label.PreferredSize.X };
            width += part.SizeDelta.X + PlateGap;
        }
        return width;
    }

    private static void Arrange(ReadOnlySpan<RectTransform> parts, float x, float y)
    {
        foreach (var part in parts)
        {
            if (!part.SceneObject.ActiveSelf) continue;
            part.AnchoredPosition = new(x + part.Pivot.X * part.SizeDelta.X, y);
            x += part.SizeDelta.X + PlateGap;
        }
    }

    private static void Replay(TimelinePlayer timeline)
    {
        timeline.Stop();
        timeline.Play();
    }

    private void MoveTo(bool isAboveHead)
    {
        AboveHeadPanel.SetActive(isAboveHead);
        UpdateBarsActive();
    }

    private void TintShield() => shieldBar.SetForegroundColor(ShieldSprite.Color = _shieldIsFriendly ? ShieldColor : UnitBarParts.Cage);

    private void UpdateBarsActive()
    {
        healthBar.SceneObject.SetActive(_hasHealth && !IsCaptive && _activeHealthBar == healthBar);
        groupUnitHealthBar.SceneObject.SetActive(_hasHealth && !IsCaptive && _activeHealthBar == groupUnitHealthBar);
        armorBar.SceneObject.SetActive(_hasArmor && !IsCaptive);
        // The usual armour of a unit is told when it is looked at. The forecast takes the place of this bar.
        fixedArmorBar.SceneObject.SetActive(_hasFixedArmor && (_hasOtherArmor || AboveHeadPanel.ActiveSelf) && !_isShowingDamagePrediction);
        shieldBar.SceneObject.SetActive(_hasShield);
        // A cage takes the place of its captive's health.
        shieldBar.SetHeight((IsCaptive ? healthBar : armorBar).RectTransform.SizeDelta.Y);
        DoLayout();
    }

    /// <summary>Stacks the visible bars without gaps. At the feet of the unit the lowest bar keeps units in front free.</summary>
    private void DoLayout()
    {
        var y = 0f;
        Place(shieldBar);
        Place(fixedArmorBar);
        Place(armorBar);
        Place(healthBar);
        Place(groupUnitHealthBar);
        _barsHeight = -y;
        var atFeet = BelowHeadVerticalPosition + _barsHeight;
        UnitHUDContainer.AnchoredPosition = UnitHUDContainer.AnchoredPosition with { Y = AboveHeadPanel.ActiveSelf ? AboveHeadVerticalPosition : atFeet - OnOwnFace(atFeet) };
        PlacePlate();
        PlaceSigns();
        var panel = AboveHeadPanel.Get<RectTransform>()!;
        panel.AnchoredPosition = panel.AnchoredPosition with { Y = PanelEdge + (DamagePredictionContainer.ActiveSelf ? PlateHeight : 0) };
        panel.SizeDelta = panel.SizeDelta with { Y = panel.AnchoredPosition.Y + PanelEdge - y };

        void Place(AHealthBarWithPrediction bar)
        {
            if (!bar.SceneObject.ActiveSelf) return;
            bar.RectTransform.AnchoredPosition = new(0, y);
            y -= bar.RectTransform.SizeDelta.Y + BarSpacing;
        }
    }

    private void Fade(float start, float speed, float end)
    {
        if (healthAndArmorCanvasGroup.Alpha == end)
        {
            _fade.Stop();
            return;
        }
        var state = _fade.States[0];
        (state.NormalizedTime, state.Speed) = (start, speed);
        _fade.Play();
    }

    /// <summary>Returns an icon for an effect; null if another one has the same picture.</summary>
    private KalnUnitInfoBarUnitEffectIcon? TakeIcon(Sprite? picture)
    {
        if (_unitEffectImages.Exists(it => it.TraitImage.Sprite == picture)) return null;
        KalnUnitInfoBarUnitEffectIcon? icon = null;
        while (icon == null && _spareIcons?.TryPop(out icon) == true) { }
        if (icon == null) icon = WidgetPool.GetInstance(GuiId, _unitEffectIconTemplate, _unitEffectsContainer);
        icon.Transform.SetParent(_unitEffectsContainer, false);
        icon.Place(Align.MiddleCenter, 0, 0);
        _unitEffectImages.Add(icon);
        return icon;
    }

    private void ReturnIcons()
    {
        foreach (var icon in _unitEffectImages)
        {
            if (icon == null) continue;
            icon.SceneObject.SetActive(false);
            (_spareIcons ??= []).Push(icon);
        }
        _unitEffectImages.Clear();
    }

    private void ResetToDefault()
    {
        _hasHealth = _hasArmor = _hasFixedArmor = _hasShield = _shieldIsFriendly = _isShowingDamagePrediction = _isPointedAt = false;
        (_gameCamera, _unitTransform, _head, Aside) = (null, null, null, default);
        ReturnIcons();
        _fade.Stop();
        healthAndArmorCanvasGroup.Alpha = WayGroup.Alpha = 1;
        AboveHeadPanel.SetActive(false);
        DamagePredictionContainer.SetActive(false);
        (_isThreatened, _strikers, _shieldTurns) = (false, 0, null);
        foreach (var badge in StateBadges) badge.Sprite = null;
        ShowRank(false, false);
        InitNumMembers(1);
    }
}
