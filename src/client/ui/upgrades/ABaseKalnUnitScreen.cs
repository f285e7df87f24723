using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// Base class for the screens that celebrate a hero: on a podium, as large as the window allows, with the news about it below, or beside it in a wide window. For a moment nothing closes the screen, so that a habitual tap does not skip it.
/// </summary>
public abstract class ABaseKalnUnitScreen : KalnBasePopup
{
    private const int Order = 870;
    private const float LockedSeconds = 0.8f, Above = 120, Edge = 24, Beside = 860, FeatureSize = 96;
    private const float BannerWidth = 118, BannerHeight = 190, BannerEdge = 34, BannerTop = -14;

    private static readonly Color _ambient = new(0.46f, 0.50f, 0.82f);

    /// <summary>The stage stands apart from that of the page below, which also shows a hero and is still visible while this screen opens and closes.</summary>
    private static readonly Vector3 _apart = new(0, 0, -1200);

    private PageStage? _stage;
    private SceneObject? _hall;
    private UnitRarity? _shownRarity;
    private RectTransform _scene = null!, _sheet = null!;
    private Image _ribbon = null!;
    private SceneObject _below = null!, _beside = null!;
    private TextLabel _headline = null!, _name = null!, _people = null!;
    private Image _peopleSign = null!;
    private SceneObject _feature = null!;
    private WidgetList<AbilityWidget> _newAbility = null!;
    private Image _newPlace = null!;
    private TextLabel _featureText = null!;
    private KalnMeta.UnitAbility? _openedAbility;
    private HeroDetailScreenRarityFrame _rarityFrame = null!;
    private UnitFactionBanner _leftBanner = null!, _rightBanner = null!;
    private CanvasGroup _touch = null!;
    private float _openFrom;
    private Vector2 _fitted;

    protected IUnitProgression Units => Menus.Player.UnitProgression;

    /// <summary>The celebrated hero; null while the screen is closed.</summary>
    protected IUnitModel? Unit { get; private set; }

    /// <summary>The column with the news about the hero.</summary>
    protected RectTransform Body { get; private set; } = null!;

    /// <summary>Whether the screen has been open long enough to be closed.</summary>
    protected bool IsOpen => Clock.RealNow >= _openFrom;

    public override void HandleOnCloseTapped()
    {
        if (IsOpen) AnimateHide();
    }

    /// <summary>Called when the gold button is tapped.</summary>
    protected virtual void HandleOnContinueTapped() => HandleOnCloseTapped();

    internal sealed override void Make()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        ScreenVisibility.OverlayType = OverlayType.Opaque;
        // Keeps taps away from the page behind the screen.
        Shape.New<HitArea>("Blocker", "", this).Stretch().RaycastTarget = true;
        Shade("up", "night/75", this, 0, 1500);
        (_below, _beside) = (Shade("down", "night/94", this).SceneObject, Shade("right", "night/94", this).SceneObject);
        _scene = Shape.New<RectTransform>("Scene", "", this);
        _rarityFrame = HeroDetailScreenRarityFrame.Create(this);
        _leftBanner = UnitFactionBanner.Create(this, Align.UpperLeft, BannerEdge, BannerTop, BannerWidth, BannerHeight);
        _rightBanner = UnitFactionBanner.Create(this, Align.UpperRight, -BannerEdge, BannerTop, BannerWidth, BannerHeight);
        _ribbon = Ribbon("", "gold", this, Align.UpperCenter, 0, -36, 760);
        _headline = _ribbon.GetInChildren<TextLabel>(inactive: true)[0];
        var sheet = Stack(this, 14);
        (_sheet, _touch) = (sheet.RectTransform, sheet.SceneObject.Add<CanvasGroup>());
        sheet.SceneObject.Add<FitContent>().Height = true;
        _name = Text("", "display", sheet).Rim(5);
        (_name.Alignment, _name.Wrap) = (Align.MiddleCenter, false);
        var people = Row(sheet, 10).ExplainPeople(() => PeopleOf(Unit));
        people.ChildAlignment = Align.MiddleCenter;
        (_peopleSign, _people) = (Sign("flag", "white", people, 48), Text("", "body", people).Rim());
        Body = Stack(sheet, 14).RectTransform;
        Build();
        // Sets the button apart from the news above it.
        Shape.New<RectTransform>("Space", "", sheet).Size(0, 4);
        var go = Continue = Act("UI/BattleEndScreen_Continue", "button.primary", sheet, HandleOnContinueTapped).Main().Breathe();
        go.GetOrAddComponent<LayoutElement>().PreferredHeight = 124;
    }

    protected Button Continue { get; private set; } = null!;

    /// <summary>Builds the parts of <see cref="Body"/>, once.</summary>
    protected abstract void Build();

    /// <summary>Must be called before the screen is filled, as it returns all widgets to the pool.</summary>
    protected void Begin(IUnitModel unit)
    {
        ReturnAllTrackedInstancesToPool();
        Unit = unit;
    }

    /// <summary>Opens the screen, after everything in it is filled.</summary>
    /// <param name="headline">The term of the headline.</param>
    /// <param name="name">Writes the hero's name in a sentence; null shows the name alone.</param>
    /// <param name="oldRarity">The rarity before, if it has changed.</param>
    protected void Present(string headline, UnitRarity rarity, Action? sound, Action<Localize, string>? name = null, UnitRarity? oldRarity = null)
    {
        _headline.Say(headline);
        if (name != null) _name.Say(name, Unit!.Id);
        else _name.Say(KalnLocalization.Units.UnitShortNameTerm(Unit!.Id));
        foreach (var banner in (ReadOnlySpan<UnitFactionBanner>)[_leftBanner, _rightBanner]) banner.Show(PeopleOf(Unit));
        _peopleSign.Sprite = KalnVisuals.FactionSprite(PeopleOf(Unit));
        _people.Say(KalnLocalization.Units.FactionName, PeopleOf(Unit));
        _openFrom = (float)Clock.RealNow + LockedSeconds;
        SoundPlayer.Instance?.OnEnterContext(SoundContext.HeroSequence);
        sound?.Invoke();
        // The page below goes dark while the model of the hero is still being built.
        if (IsHidden()) Pace.Hold();
        ShowStage(rarity);
        _rarityFrame.Show(rarity, oldRarity);
        AnimateShow();
        _fitted = default;
        _ribbon.Pop(0.1f);
        _name.Pop(0.2f, 1.4f);
    }

    private static string PeopleOf(IUnitModel? unit) => unit?.GetProperties().FactionId ?? "";

    protected override void OnEnabledRenderingInternal() => SwitchStage(true);
    protected override void OnDisableRenderingInternal() => SwitchStage(false);

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        Unit = null;
        SwitchStage(false);
        SoundPlayer.Instance?.OnExitContext(SoundContext.HeroSequence);
    }

    protected override void OnLateFrame()
    {
        _touch.BlocksRaycasts = IsOpen;
        if (_fitted == Display.Size) return;
        _fitted = Display.Size;
        Arrange();
    }

    /// <summary>Gives the hero the room that the text leaves.</summary>
    private void Arrange()
    {
        _below.SetActive(!PageLayout.IsWide);
        _beside.SetActive(PageLayout.IsWide);
        if (PageLayout.IsWide)
        {
            (_sheet.AnchorMin, _sheet.AnchorMax, _sheet.Pivot) = (new(1, 0.5f), new(1, 0.5f), new(1, 0.5f));
            (_sheet.AnchoredPosition, _sheet.SizeDelta) = (new(-Edge * 3, -30), new(Beside, _sheet.SizeDelta.Y));
            Canvas.LayoutAll();
            _scene.Stretch(0, Edge, Beside + Edge * 2, Above);
            _beside.Transform.Get<Image>()!.Stretch(RectTransform.Rect.Width - Beside - Edge * 14);
        }
        else
        {
            (_sheet.AnchorMin, _sheet.AnchorMax, _sheet.Pivot) = (new(0.5f, 0), new(0.5f, 0), new(0.5f, 0));
            (_sheet.AnchoredPosition, _sheet.SizeDelta) = (new(0, Edge * 2), new(PageLayout.Width, _sheet.SizeDelta.Y));
            Canvas.LayoutAll();
            _scene.Stretch(0, _sheet.Rect.Height + Edge, 0, Above);
            _below.Transform.Get<Image>()!.Stretch(0, 0, 0, RectTransform.Rect.Height - _sheet.Rect.Height - Edge * 10);
        }
        Canvas.LayoutAll();
        _stage?.Fit();
    }

    private void SwitchStage(bool isOn)
    {
        if (_stage != null) _stage.SceneObject.SetActive(isOn);
    }

    /// <summary>Shows the hero in a hall that shines in the colour of its rarity.</summary>
    private void ShowStage(UnitRarity rarity)
    {
        if (_stage == null)
        {
            _stage = PageStage.Open(_scene, Mood.Stage, _ambient);
            _stage.Transform.Position = _apart;
            _stage.Look(new(0, 3.3f, -18.2f), new(0, 1.7f, 0), 20.5f, 0.75f);
            _stage.Camera.Calm = true;
            StageArt.Hall().Transform.SetParent(_stage.Transform, false);
        }
        Color? edge = null;
        if (_shownRarity != rarity)
        {
            if (_hall != null) Destroy(_hall);
            var color = Theme.Color($"{rarity}".ToLowerInvariant());
            _hall = PlaceArt.Sanctum(color.Dark(0.75f), color.Dark(0.35f), color.Light(0.15f));
            _hall.Transform.SetParent(_stage.Transform, false);
            (_shownRarity, edge) = (rarity, color);
        }
        SwitchStage(true);
        _stage.Show([(Unit!.Id, false)], edge);
        // The particles of the page would lie over those of the hall.
        _stage.Raise("");
        _stage.Greet(rarity.ToRarity());
    }

    /// <summary>Shows a line only if its term exists, as not every hero has one.</summary>
    protected static void SayIfThere(TextLabel label, string term)
    {
        label.SceneObject.SetActive(Terms.Has(term));
        if (Terms.Has(term)) label.Say(term);
    }

    /// <summary>Builds the row for the feature that a step of the progression unlocks.</summary>
    protected void BuildFeature()
    {
        var row = Row(Body, 18, "pill.low");
        (row.Padding, _feature) = (new(12, 20, 8, 8), row.SceneObject);
        _newAbility = new(this, Row(row), FeatureSize, FeatureSize);
        _newPlace = Picture(KalnVisuals.ItemSlotSprite(ItemType.I_Booster_Crit), row, Align.MiddleCenter, 0, 0, FeatureSize, FeatureSize).Flow();
        _featureText = Text("", "body", row).In("gold+30").Grow();
        row.Tell(HandleOnFeatureTapped);
    }

    /// <param name="level">The progression level that the hero has reached.</param>
    protected void ShowFeature(IUnitModel unit, int level, UnitRarity rarity)
    {
        var isMachine = unit.IsMachineOfWar();
        var isPlace = !isMachine && level == Units.ProgressionLevelNeededToUnlockTrinketSlot();
        _openedAbility = isPlace ? null : level == Units.ProgressionLevelNeededToUnlockPrimaryAbility(isMachine) ? unit.GetPrimaryAbility()
            : level == Units.ProgressionLevelNeededToUnlockSecondaryAbility(isMachine) ? unit.GetSecondaryAbility() : null;
        var ability = _openedAbility is { Id: not null } opened ? opened : default(KalnMeta.UnitAbility?);
        _feature.SetActive(isPlace || ability != null);
        _newPlace.SceneObject.SetActive(isPlace);
        if (isPlace) _newPlace.Sprite = KalnVisuals.ItemSlotSprite(unit.GetEligibleItemCategory(ItemSlot.Slot3));
        if (isPlace) _featureText.Say(KalnLocalization.Ui.AscendUnitScreen_TrinketSlotUnlockedDescription, unit.Id);
        if (ability is not { } shown) return;
        _newAbility.Add().ShowUnlocked(shown.Id, shown.IsActive, unit.GetConfigOf(shown)?.AbilityState.Level, rarity, anchor => ShowAbilityTooltip(anchor, shown), unit.IsReleasable());
        _featureText.Say(KalnLocalization.Ui.AscendUnitScreen_PassiveAbilityUnlockedDescription, shown.Id!);
    }

    private void HandleOnFeatureTapped()
    {
        if (Unit is not { } unit) return;
        if (_openedAbility is { } ability) ShowAbilityTooltip(_feature, ability);
        else TooltipManager?.ShowTitle(_feature, ArrowPosition.Down, title => KalnLocalization.Ui.EvolveUnitScreen_TrinketSlotUnlockedTooltip(title, unit.Id), useOldText: false);
    }

    /// <summary>Explains an ability, and what unlocks it while it is locked.</summary>
    protected void ShowAbilityTooltip(SceneObject anchor, KalnMeta.UnitAbility ability)
    {
        if (Unit is not { } unit || ability.Id is not { } id) return;
        var isMachine = unit.IsMachineOfWar();
        var needed = ability.IsPrimary ? Units.ProgressionLevelNeededToUnlockPrimaryAbility(isMachine) : Units.ProgressionLevelNeededToUnlockSecondaryAbility(isMachine);
        var config = unit.GetConfigOf(ability);
        if (unit.GetCurrentProgressionLevel() >= needed)
            TooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, description) => KalnLocalization.Tooltips.AbilityFirstLevel(title, description, id, config, unit.Id));
        else
            TooltipManager?.ShowTitleDescription_InfoInTop(anchor, ArrowPosition.Down, (title, description, info) =>
                KalnLocalization.Tooltips.AbilityFirstLevelWithUnlockInfo(title, description, info, id, Units.GetRarityForProgressionIndex(needed, unit.Id), config, unit.Id));
    }
}

/// <summary>Shows the value of a statistic before and after a change.</summary>
public sealed class StatChange : Behaviour
{
    private Image _sign = null!;
    private TextLabel _name = null!, _before = null!, _after = null!, _gain = null!;

    public static StatChange Create(EngineObject parent)
    {
        var row = Row(parent, 16, "pill.low");
        row.Padding = new(20, 20, 6, 6);
        var it = row.SceneObject.Add<StatChange>();
        it._sign = Sign("heart", "green", row, 46);
        it._name = Text("", "body", row).In("muted+30").Grow();
        it._before = Text("", "number", row).In("muted+20");
        Sign("right", "green", row, 36);
        it._after = Text("", "number", row).In("green+15");
        it._gain = Text("", "body", row).In("green+15");
        return it;
    }

    /// <param name="name">The term of the statistic's name.</param>
    public void Show(string sign, string color, string name, int before, int after)
    {
        SceneObject.SetActive(true);
        (_sign.Sprite, _sign.Color) = (Theme.Icon(sign), Theme.Color(color));
        _name.Say(name);
        this.Explain(name, TextOf(name));
        _before.Text = Numbers.Write(before);
        _after.Count(before, after, 0.6f);
        _gain.SceneObject.SetActive(after != before);
        _gain.Text = after > before ? KalnLocalization.Ui.ComparableStatWidget_Positive(after - before) : KalnLocalization.Ui.ComparableStatWidget_Negative(before - after);
    }

    /// <summary>The term that explains a statistic, found by the term of its name.</summary>
    public static string TextOf(string name) => name[(name.LastIndexOf('_') + 1)..] switch
    {
        "Block" => "Keywords/Blocking", "CriticalDamage" => "Keywords/CriticalHit", var stat => "UI/Unit_Stat_Description_" + stat,
    };

    /// <summary>The look of the statistics that stars improve.</summary>
    /// <param name="kind">The kind of damage that the hero deals.</param>
    public static (string Sign, string Color, string Name) LookOf(ItemStat stat, DamageType kind = default) => stat.GetStringValue() switch
    {
        "dmg" when kind == DamageType.Magical => ("magic", "text", "UI/UpgradePopup_StatChange_Damage"),
        "hp" => ("heart", "green", "UI/UpgradePopup_StatChange_Health"), "dmg" => ("sword", "text", "UI/UpgradePopup_StatChange_Damage"),
        "armor" or "fixedArmor" => ("armor", "gold", "UI/UpgradePopup_StatChange_FixedArmor"), "movement" => ("run", "cyan", "UI/UpgradePopup_StatChange_Movement"),
        "blockDmg" or "blockDmgBonus" or "blockChance" or "blockChanceBonus" => ("castle", "text", "UI/UpgradePopup_StatChange_Block"),
        "range" => ("aim", "cyan", "UI/UpgradePopup_StatChange_Range"), "critDmg" or "critDmgBonus" => ("fire", "gold", "UI/UpgradePopup_StatChange_CriticalDamage"),
        _ => ("star", "gold", "UI/UpgradePopup_StatChange_CriticalDamage"),
    };
}
