/*
 * Turns the data of a unit into small displays: stars, faction banner, rarity frame, faction icon,
 * traits, weapon numbers and experience. Most of the displays are assembled once, by a static
 * Create or by an override of Build, and then filled by Show, which can run again with other data.
 * Sprites and many colours come from KalnVisuals, and words from localization terms. The widgets
 * that explain themselves keep what Show was given in fields, because their tooltips are filled
 * later from those fields. Pooled widgets may have served another unit before, so state that
 * outlives a Show has to be overwritten or reset.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The stars of a unit in the colour of their kind.</summary>
public sealed class UnitStarsAndLaurels : Behaviour
{
    private readonly List<Image> _stars = [];

    public static UnitStarsAndLaurels Create(EngineObject parent, float size = 44)
    {
        var row = Row(parent, 4);
        row.ChildAlignment = Align.MiddleCenter;
        var it = row.SceneObject.Add<UnitStarsAndLaurels>();
        // Creates the highest number of stars up front, so that Show only switches them on or off
        // and never has to add one.
        for (var i = 0; i < StarLook.Most; i++) it._stars.Add(Sign("star", "gold", row, size));
        return it;
    }

    public void Show(int currentStarLevel)
    {
        var (count, color) = StarLook.Of(currentStarLevel);
        for (var i = 0; i < _stars.Count; i++)
        {
            // Stars from index count onwards are hidden. With a count of 3, the stars 0, 1 and 2
            // stay visible.
            _stars[i].SceneObject.SetActive(i < count);
            _stars[i].Color = color;
        }
    }
}

/// <summary>Shows images in the colours of a faction. Their opacity is kept, unless the colours define it.</summary>
public sealed class UnitFactionColored
{
    /// <summary>
    /// The four lists start empty, so a user fills only the roles that it has; Show simply passes
    /// over the others.
    /// </summary>
    public List<Image> Primary { get; init; } = [];
    public List<Image> Secondary { get; init; } = [];
    public List<Image> Tertiary { get; init; } = [];
    public List<Image> GradientTint { get; init; } = [];
    public bool ApplyAlphaColor { get; init; }

    /// <summary>The seconds that a change of the colours takes.</summary>
    public float ColorTweenTime { get; init; } = 0.3f;

    public void Show(string factionId, bool tween) => Show(KalnVisuals.FactionColor(factionId), tween);

    public void Show(MultiColor colors, bool tween)
    {
        // Pairs each list with its colour, so that one loop serves all four roles. An image that
        // stands in two lists ends with the colour of the later one when nothing is tweened.
        foreach (var (images, color) in (ReadOnlySpan<(List<Image>, Color)>)[(Primary, colors.Primary), (Secondary, colors.Secondary), (Tertiary, colors.Tertiary), (GradientTint, colors.GradientTint)])
            foreach (var image in images)
            {
                // Takes red, green and blue from the faction but the opacity from the image as it
                // is now. An image at 0.5 stays at 0.5 even if the faction's colour is opaque, and
                // a tween then has no opacity to change.
                var to = ApplyAlphaColor ? color : color.WithAlpha(image.Color.A);
                // The loop variable is new in each pass, so every tween keeps writing to its own
                // image after the loop has gone on.
                if (tween) Tween.To(image, () => image.Color, value => image.Color = value, to, ColorTweenTime, Ease.Linear);
                else image.Color = to;
            }
    }
}

/// <summary>A banner with the icon and the colours of a faction.</summary>
public sealed class UnitFactionBanner : Behaviour
{
    private UnitFactionColored[] _unitFactionColored = [];
    private Image[] _factionSprite = [];

    public static UnitFactionBanner Create(EngineObject parent, Align corner, float x, float y, float width, float height)
    {
        var it = At(Shape.New<RectTransform>("Banner", "", parent), corner, x, y, width, height).SceneObject.Add<UnitFactionBanner>();
        List<Image> edge = [], cloth = [];
        Hang(edge, 0);
        // The cloth has the same shape as the edge but is 7 smaller on each side, which leaves the
        // edge visible as a rim around it.
        Hang(cloth, 7);
        Parts.Shade("up", "ink/45", it, 7, height * 0.5f, 7, 7);
        it._unitFactionColored = [new() { Primary = cloth, Tertiary = edge }];
        it._factionSprite = [Sign("castle", "white", it, Align.UpperCenter, 0, -height * 0.12f, width * 0.72f)];
        return it;

        // Builds a cloth that ends in a point.
        void Hang(List<Image> images, float inset)
        {
            // The point is a square standing on its corner, whose diagonal has to equal the width
            // of the cloth, so the side is that width divided by the root of 2. For a width of 100
            // and no inset, the side is about 70.7 and the centre lies 50 above the bottom, so the
            // tip just reaches 0. With an inset of 7 the diagonal is 86 and the tip ends at 7,
            // which keeps the rim even.
            var (side, low) = ((width - 2 * inset) / MathF.Sqrt(2), width / 2);
            var point = At(Shape.New<Image>("Point", "", it), Align.LowerCenter, 0, low - side / 2, side, side).Middle();
            // PI / 4 is 45 degrees, which puts the square on its corner. Its upper half falls into
            // the area of the cloth, which has the same colour.
            point.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 4);
            images.AddRange([point, Shape.New<Image>("Cloth", "", it).Stretch(inset, low, inset, inset)]);
            // Plain white takes on the faction's colour unchanged. The shape must be free to
            // stretch, and it is no target for taps.
            foreach (var image in images) (image.Sprite, image.KeepAspect, image.RaycastTarget) = (Sprite.White, false, false);
        }
    }

    public void Show(string factionId)
    {
        // The colours change at once here, together with the sprite, which can't be blended.
        foreach (var colored in _unitFactionColored) colored.Show(factionId, tween: false);
        foreach (var sign in _factionSprite) sign.Sprite = KalnVisuals.FactionSprite(factionId);
    }
}

/// <summary>The frame of a hero's page in the colour of the rarity. High rarities also have a light.</summary>
public sealed class HeroDetailScreenRarityFrame : Behaviour
{
    private const float SecondsToRise = 0.8f;

    private Image _frame = null!, _effect = null!;

    public static HeroDetailScreenRarityFrame Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("Rarity", "", parent).Stretch().SceneObject.Add<HeroDetailScreenRarityFrame>();
        it._effect = Parts.Light("white/40", it, Align.UpperCenter, 0, 420, 1500, 1100);
        it._frame = Shape.New<Image>("Frame", "frame.chosen", it).Stretch(6, 6, 6, 6);
        (it._frame.RaycastTarget, it._effect.RaycastTarget) = (false, false);
        return it;
    }

    /// <param name="before">The previous rarity, which is shown first after a promotion; null for none.</param>
    public void Show(UnitRarity rarity, UnitRarity? before = null)
    {
        var color = ColorOf(rarity);
        if (KalnVisuals.UnitRarityDetailScreenFrameSprite(rarity.ToRarity()) is { } own) _frame.Sprite = own;
        _frame.Color = color;
        // The tween reads its start from the old rarity and not from the frame, which already has
        // the new colour. QuartIn begins slowly, so the old colour remains visible for a good part
        // of the time.
        if (before is { } old) Tween.To(_frame, () => ColorOf(old), now => _frame.Color = now, color, SecondsToRise, Ease.QuartIn);
        // Compares enum values, so the members of UnitRarity have to stay in ascending order.
        _effect.SceneObject.SetActive(rarity >= UnitRarity.Epic);
        // Only the tint follows the rarity; the light keeps the opacity that it got in Create.
        _effect.Color = color.WithAlpha(_effect.Color.A);
    }

    /// <summary>
    /// Without an effect colour, the name of the enum member in lower case is the key of a theme
    /// colour, such as "epic" for Epic. Renaming a member therefore changes the key.
    /// </summary>
    private static Color ColorOf(UnitRarity rarity) => KalnVisuals.GetUnitRarityFxColor(rarity.ToRarity()) ?? Theme.Color($"{rarity}".ToLowerInvariant());
}

/// <summary>The icon of a faction. A tap explains the faction.</summary>
public sealed partial class FactionWidget : PoolableWidget
{
    private Image _factionIcon = null!;
    private Button _button = null!;
    private string? _factionId;

    /// <param name="disableButtonAnimation">Whether the widget can't be tapped and therefore has no animation.</param>
    public void Show(string? factionId, bool disableButtonAnimation = false)
    {
        // Kept for the tap and the tooltip, which happen after Show has returned.
        _factionId = factionId;
        _factionIcon.Sprite = KalnVisuals.FactionSprite(factionId);
        _button.Interactable = !disableButtonAnimation;
    }

    /// <summary>
    /// Without a faction, a message says that none is selected. Null and an empty id count as the
    /// same.
    /// </summary>
    public void HandleOnTapped()
    {
        if (string.IsNullOrEmpty(_factionId)) FlyoutManager?.ShowGenericMessage(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_NoFactionSelected, SceneObject);
        else Describe();
    }

    private void Describe()
    {
        // The check is repeated because Build also hands this method over directly, on a way that
        // does not pass through HandleOnTapped.
        if (!string.IsNullOrEmpty(_factionId))
            TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
            {
                KalnLocalization.Units.FactionName(title, _factionId);
                KalnLocalization.Units.FactionDescription(description, _factionId);
            });
    }

    protected override void Build()
    {
        _factionIcon = Shape.New<Image>("Faction", "icon", this).Stretch();
        _button = this.Tap(HandleOnTapped).TellAtRest(Describe).Get<Button>()!;
    }
}

/// <summary>A trait, or an ability without levels, with its icon and name. A tap explains it.</summary>
public sealed partial class TraitWidget : PoolableWidget
{
    private Image _image = null!, _frame = null!;
    private TextLabel _text = null!;
    private UnitTrait _trait;
    /// <summary>
    /// Null while a trait is shown. HandleOnTap uses this to decide which of the two it explains.
    /// </summary>
    private KalnMeta.UnitAbility? _ability;
    private IUnitModel _unit = null!;

    /// <summary>
    /// Clears the ability, because one left over from an earlier use of the widget would win over
    /// the trait in the tooltip.
    /// </summary>
    public void Show(IUnitModel unit, UnitTrait trait, bool showFrame)
    {
        (_unit, _trait, _ability) = (unit, trait, null);
        _frame.Enabled = showFrame;
        _image.Sprite = KalnVisuals.UnitTraitSprite(trait);
        _text.Say(KalnLocalization.Traits.TraitNameTerm(trait));
    }

    /// <summary>
    /// Expects an ability with an id, by which the sprite, the name and the tooltip are found. The
    /// old trait may stay, since the ability takes precedence.
    /// </summary>
    public void Show(IUnitModel unit, KalnMeta.UnitAbility ability)
    {
        (_unit, _ability, _frame.Enabled) = (unit, ability, true);
        _image.Sprite = KalnVisuals.AbilitySprite(ability.Id!, ability.IsActive);
        _text.Say(KalnLocalization.Abilities.GetNameTerm(ability.Id!));
    }

    /// <summary>Sets the height of the widget to that of a higher one beside it.</summary>
    public void SetHeight(float? height) => GetOrAddComponent<LayoutElement>().MinHeight = height;

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        // Removes the height that a row may have forced on the widget, so that its next user does
        // not inherit it.
        SetHeight(null);
    }

    public void HandleOnTap() => TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
    {
        if (_ability is { Id: { } id } ability)
        {
            KalnLocalization.Abilities.Name(title, id, _unit.IsReleasable(), ability.IsActive);
            // The unit is passed as well because the text depends on its own configuration of the
            // ability.
            KalnLocalization.Abilities.CurrentLevelDescription(description, id, _unit.GetConfigOf(ability), _unit.Id, _unit.IsReleasable(), ability.IsActive);
            return;
        }
        KalnLocalization.Traits.Name(title, _trait, styled: false);
        KalnLocalization.Traits.TraitDescription(description, _trait, _unit.GetTraitAbilityConfig(_trait));
    });

    protected override void Build()
    {
        var row = this.AsRow(8, "pill");
        // The frame is the background of the row itself. Show therefore switches off just this
        // image and not its object, which would hide the icon and the name too.
        _frame = row.Get<Image>()!;
        _image = Sign("star", "white", row, 40);
        _text = Pieces.Text("", "body", row);
        this.Tell(HandleOnTap);
    }
}

/// <summary>The traits of a unit that players should know.</summary>
public sealed partial class UnitTraitsWidget : PoolableWidget
{
    private WidgetList<TraitWidget> _traits = null!;

    /// <param name="withAbilities">Whether abilities are included that are shown nowhere else on a hero's page.</param>
    /// <param name="rowHeight">The height of the widgets beside the traits.</param>
    public void Show(IUnitModel unit, bool withAbilities = false, float? rowHeight = null)
    {
        // Gives back the widgets of the previous unit first; otherwise a second Show would append
        // to them.
        Unload();
        var traits = unit.GetProperties().Traits ?? [];
        List<TraitWidget> shown = [];
        // The whole list goes into the check along with the trait, so whether a trait is shown can
        // depend on the others.
        foreach (var trait in traits)
            if (StaticBattleRules.Trait.IsPlayerFacing(trait, traits)) Add().Show(unit, trait, showFrame: true);
        // A machine of war gets this entry in addition to its traits, and its further abilities
        // are left out even if withAbilities is set.
        if (unit.IsMachineOfWar()) Add().Show(unit, UnitTrait.MachineOfWar, showFrame: true);
        else if (withAbilities)
            foreach (var ability in unit.GetFurtherAbilities()) Add().Show(unit, ability);
        // Runs last because the number of widgets is known only now. A single one takes the height
        // of its neighbours, while two or more keep their natural height.
        foreach (var widget in shown) widget.SetHeight(shown.Count == 1 ? rowHeight : null);

        TraitWidget Add()
        {
            shown.Add(_traits.Add());
            return shown[^1];
        }
    }

    public void Unload() => WidgetPool.ReturnAllTrackedInstances(this);

    protected override void Build() => _traits = new(this, Grid(this.AsStack(0), 300, 10));
}

/// <summary>The numbers of an attack: hits, range, and the share that ignores armour. Values that are changed by effects are coloured.</summary>
public sealed class UnitWeaponStatWidget : PoolableWidget
{
    public const float Height = 68;
    private Image _damageProfileImage = null!, _reach = null!;
    /// <summary>
    /// Also tells whether Build has run, which is why it alone may be null.
    /// </summary>
    private TextLabel? _range;
    private TextLabel _amountOfHits = null!, _damageProfileText = null!;
    private PiercingRatioIndicatorWidget _piercingRatioIndicatorWidget = null!;

    public void Show(WeaponProfile weaponProfile, int piercingRatio, int extraHits = 0, int extraPiercing = 0, int extraRange = 0)
    {
        if (_range == null) Build();
        // A weapon without a range of its own reaches 1, and extraRange is not added to it. A
        // range of 2 with 1 extra gives 3.
        var range = weaponProfile.Range is { } own ? own + extraRange : 1;
        Write(_range!, range, extraRange);
        // Effects can take away more hits than there are: 2 hits with a change of -3 are written
        // as 0.
        Write(_amountOfHits, Math.Max(0, weaponProfile.Hits + extraHits), extraHits);
        _damageProfileText.Say(KalnLocalization.Units.WeaponDamageRawProfileName, weaponProfile.DamageProfileType);
        _piercingRatioIndicatorWidget.Show(piercingRatio, extraPiercing);
        // Uses the range after effects, so the image and the sign below it agree with the number
        // shown. Anything under 2 counts as melee.
        _damageProfileImage.Sprite = KalnVisuals.NormalAttackSprite(weaponProfile.DamageProfileType, range < 2);
        _reach.Sprite = Engine.Views.Theme.Icon(range < 2 ? "sword" : "aim");
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);

    protected override void Build()
    {
        var row = this.AsRow(14, "pill.low");
        row.Padding = new(14, 22, 4, 4);
        _damageProfileImage = Sign("sword", "white", row, Height - 8);
        var words = Stack(row, 6).Grow();
        _damageProfileText = Text("", "body", words);
        (_damageProfileText.Wrap, _damageProfileText.MinSize) = (false, 18);
        _piercingRatioIndicatorWidget = Shape.New<PiercingRatioIndicatorWidget>("Piercing", "", words).Size(180, 14);
        Sign("again", "muted", row, 36);
        _amountOfHits = Text("", "number", row);
        _reach = Sign("aim", "muted", row, 36);
        _range = Text("", "number", row);
    }

    /// <summary>
    /// Expects a value that already contains the change; the change itself only selects the colour
    /// by its sign.
    /// </summary>
    private static void Write(TextLabel label, int value, int change)
    {
        label.Text = $"{value}";
        label.Color = change > 0 ? KalnVisuals.BattleHudModifiedStatColor : change < 0 ? KalnVisuals.BattleHudDecreasedStatColor : KalnVisuals.BattleHudDefaultStatColor;
    }
}

/// <summary>A unit's level and the progress to the next one.</summary>
public sealed class UnitXpProgressBar : Behaviour
{
    private TextLabel _rank = null!;
    private RectProgressBar _slider = null!;

    public static UnitXpProgressBar Create(EngineObject parent, float height = 40)
    {
        var row = Row(parent, 12);
        var it = row.SceneObject.Add<UnitXpProgressBar>();
        (it._rank, it._slider) = (Text("", "number", row), Progress(row, "bar.fill", height));
        return it;
    }

    public void Show(Level currentLevel, int currentXp, int maxXp)
    {
        Fill(currentLevel, currentXp, maxXp);
        // Reaching the maximum is enough for the level-up text: 100 of 100 shows it, while 99 of
        // 100 shows the numbers.
        _slider.Text.Say(currentXp >= maxXp ? "UI/HeroDetailsScreen_UnitXpLevelUp" : Numbers.Write(currentXp, maxXp));
    }

    public void ShowMax(Level maxLevel)
    {
        // There is no next level to count towards, so 1 of 1 stands for a full bar.
        Fill(maxLevel, 1, 1);
        _slider.Text.Say("UI/HeroDetailsScreen_UnitXpProgressBarMax");
    }

    private void Fill(Level level, int value, int most)
    {
        _rank.Text = $"{level.GetValue()}";
        // Keeps the range at 1 or more, even for a maximum of 0, and sets it before the value that
        // is measured against it.
        _slider.Init(Math.Max(1, most));
        _slider.ImmediatelySetValue(value);
    }
}

/// <summary>The name of the statistic that an upgrade raises.</summary>
public sealed class UpgradeStat : Behaviour
{
    /// <summary>
    /// Has to be assigned before Show is called with a statistic that has a name.
    /// </summary>
    public Localize Localize = null!;

    /// <summary>Shows the name of a statistic. Statistics that upgrades don't have leave the text unchanged.</summary>
    public void Show(ItemStat stat)
    {
        // Related statistics share one name, so the chance and the damage of a block both read as
        // "Block".
        var name = stat.GetStringValue() switch
        {
            "hp" => "Health", "dmg" => "Damage", "armor" or "fixedArmor" => "FixedArmor", "movement" => "Movement", "range" => "Range",
            "blockDmg" or "blockDmgBonus" or "blockChance" or "blockChanceBonus" => "Block",
            "critDmg" or "critDmgBonus" or "critChance" or "critChanceBonus" => "CriticalDamage",
            _ => null,
        };
        // The name completes the key of the term: "hp" leads to UI/UpgradePopup_StatChange_Health.
        if (name != null) Localize.Show($"UI/UpgradePopup_StatChange_{name}");
    }
}
