/*
 * Lays out a unit's progression indexes as a scrolling list of cards. Show clears the last
 * content, adds the unlock card and lets ShowProgressionSteps walk the indexes from 1 to the
 * unit's maximum: a run of equal rarity becomes one container with a row for each star, and a
 * change of rarity becomes an ascension card. Cards and rows are pooled, so their Show methods
 * give back nested widgets before adding new ones, and going back to the pool takes off the grey
 * of finished steps. Star rows and ascension cards share the helpers for abilities and costs.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is made on first access and kept in the backing field, so later calls get the same
    /// one.
    /// </summary>
    public IMenu<HeroProgressionInfoPopup> heroProgressionInfo => field ??= Create<HeroProgressionInfoPopup>();
}

public sealed partial class ViewCommandExecutor
{
    public void ShowHeroProgressionInfoPopup(IUnitModel unit) => menus.heroProgressionInfo.Get()!.Show(unit);
}

/// <summary>
/// The whole way of a hero or machine: how it joins, each star and each rarity, with what they take and bring. It opens where the hero stands, and offers
/// those who have a token to begin anew.
/// </summary>
public sealed class HeroProgressionInfoPopup : PanelPopup
{
    private const float Height = 1180, LaurelWidth = 130;

    /// <summary>
    /// Set at the start of Show and read later by the reset button and ShowProgressionSteps, so it
    /// must be the unit whose cards are on display.
    /// </summary>
    private IUnitModel _unit = null!;
    private TextLabel _title = null!, _description = null!, _final = null!;
    private ScrollRect _scrollRect = null!;
    private WidgetList<LaurelWidget> _laurel = null!;
    private WidgetList<HeroProgressionInfoUnlockWidget> _unlock = null!;
    private WidgetList<HeroProgressionInfoContainerWidget> _promotions = null!;
    private WidgetList<HeroProgressionInfoAscensionWidget> _ascensions = null!;
    private CostButton _reset = null!;

    /// <summary>
    /// The same toggle is passed as forceDestroy in ProgressionCosts.GiveBack, so the popup's own
    /// widgets and those nested in its steps follow one choice.
    /// </summary>
    protected override bool ForcesDestroyWidgetsInsteadOfPool => MemoryGameConfigToggles.disposeHeroProgressionInfoResources;

    public void Show(IUnitModel unit)
    {
        // The popup is filled anew by each call. Without this the laurel and cards of the last
        // unit would stay, and the new ones would be added to them.
        ReturnAllTrackedInstancesToPool();
        _unit = unit;
        _laurel.Add().Show(unit.Id, 0, LaurelWidget.BorderType.Laurel, new(HideAmount: true));
        var (player, units) = (Menus.Player, Menus.Player.UnitProgression);
        // The infix picks the texts for machines: with it the title is
        // UI/HeroProgressionInfoPopup_MachinesOfWar_Title, without it
        // UI/HeroProgressionInfoPopup_Title.
        var kind = unit.IsMachineOfWar() ? "MachinesOfWar_" : "";
        _title.Say($"UI/HeroProgressionInfoPopup_{kind}Title");
        _description.Say($"UI/HeroProgressionInfoPopup_{kind}Description");
        var (current, last) = (unit.GetCurrentProgressionLevel(), units.GetMaxProgressionLevel(unit.Id));
        // A locked unit is not done whatever its level says. When done, the final text replaces
        // the whole list, no cards are made, and next stays null.
        var isDone = unit.IsUnlocked() && current >= last;
        _final.SceneObject.SetActive(isDone);
        _scrollRect.SceneObject.SetActive(!isDone);
        Component? next = null;
        if (!isDone)
        {
            _unlock.Add().Show(unit);
            next = ShowProgressionSteps(units, current, last);
        }
        var cost = units.GetCharacterResetCost();
        var canReset = unit.IsUnlocked() && player.resourceProgression.HasResourceAmount(ResourceType.unitResetToken, 1);
        _reset.SceneObject.SetActive(canReset);
        _reset.Show(Cost.Of(ResourceType.unitResetToken, cost.Amount));
        // Marked only when the button is really on display, so a player without a token does not
        // use up the mark.
        if (canReset) player.FeatureUnlocker.TryMark(Seen.ResetUnitToken);
        ViewCommandExecutor.ShowResourceBarUnitResetTokens();
        AnimateShow();
        ScrollTo(next);
    }

    /// <summary>Without an answer the hero begins anew all the same, and this way is no longer its own.</summary>
    public void HandleOnUnitResetTapped() => ViewCommandExecutor.ResetUnit(_unit.Id, null!, AnimateHide, null!, isCheat: false);

    protected override void Build()
    {
        var laurel = Row(Body);
        (laurel.ChildAlignment, _laurel) = (Align.MiddleCenter, new(this, laurel, LaurelWidth, LaurelWidth * 1.08f));
        _title = Text("", "title.center", Body);
        _description = Text("", "body.center", Body).In("muted+30");
        _final = Text("UI/HeroProgressionInfoPopup_Final", "heading.center", Body).In("gold");
        var list = Scroll(Body, spacing: 16);
        // Scroll returns the content, and the ScrollRect is looked up on its direct parent. If
        // Scroll came to nest the content deeper, this would be null and the first Show would
        // fail. The three lists share that content, so cards of different kinds can follow each
        // other.
        _scrollRect = list.Transform.Parent!.Get<ScrollRect>()!;
        (_unlock, _promotions, _ascensions) = (new(this, list), new(this, list), new(this, list));
        _reset = CostButton.Create(KalnLocalization.UnitReset.UnitReset_Confirmation_Popup_Title, "button", Body, HandleOnUnitResetTapped);
    }

    /// <summary>
    /// Runs after any hiding, whether or not the hero was reset.
    /// </summary>
    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        Menus.Refresh();
    }

    /// <returns>The first step that is still to come, or the last one that was made. None for somebody who is not there yet.</returns>
    private Component? ShowProgressionSteps(IUnitProgression units, int current, int last)
    {
        // Next is set only after some step was reached. An unlocked unit at index 0 has reached
        // none, so the result is null, as for a locked one, and the list opens at the top.
        Component? reached = null, next = null;
        // Index 0 is the starting state and has no card. Starting at 1 also keeps i - 1 valid here
        // and in the gain of a star. With rarity A at 0 to 2 and B at 3 to 5, the cards are a
        // container for 1 and 2, an ascension at 3 and a container for 4 and 5.
        for (var i = 1; i <= last; i++)
        {
            // A part of a rarity counts as soon as its first star is won.
            var isReached = i <= current && _unit.IsUnlocked();
            // Keeps the first index of the card for its name, because the container moves i on
            // below.
            var step = i;
            Component widget;
            if (units.GetRarityForProgressionIndex(i - 1, _unit.Id) == units.GetRarityForProgressionIndex(i, _unit.Id))
            {
                var container = _promotions.Add();
                // The container returns the last index it covered, and the loop goes on after it.
                // Otherwise each further star of the rarity would open a container of its own. The
                // -1 for a locked unit lies below every index, so nothing counts as done.
                i = container.Show(_unit, _unit.IsUnlocked() ? current : -1, i);
                (widget, container.SceneObject.Name) = (container, $"HeroProgressionInfo Promotions {step}");
            }
            else
            {
                var ascension = _ascensions.Add();
                ascension.Show(_unit, _unit.IsUnlocked() ? current : -1, i);
                (widget, ascension.SceneObject.Name) = (ascension, $"HeroProgressionInfo Ascension {step}");
            }
            // With current at 4 and a container for 4 and 5, that container is the reached one,
            // and the ascension at 6 becomes next although star 5 is still missing.
            if (isReached) reached = widget;
            else if (reached != null) next ??= widget;
        }
        return next ?? reached;
    }

    /// <summary>
    /// Wide windows get half the height, 590 in place of 1180.
    /// </summary>
    protected override void Fit() => _scrollRect.FitHeight(PageLayout.IsWide ? Height * 0.5f : Height);

    private void ScrollTo(Component? widget)
    {
        // The height and the layout are brought up to date first, because the position to scroll
        // to depends on where the cards just added come to stand.
        Fit();
        Canvas.LayoutAll();
        if (widget == null) _scrollRect.ScrollToTop();
        else _scrollRect.ScrollVerticallyToElementAnimated(widget.RectTransform);
    }
}

/// <summary>A part of a hero's way. What was done is grey and has a tick.</summary>
public abstract class AHeroProgressionInfoWidget : PoolableWidget
{
    private Image _checkmark = null!;

    /// <summary>A row or stack for what derived ones show.</summary>
    protected RectTransform Inside { get; private set; } = null!;

    /// <summary>Takes the colours of all that stands in it by now.</summary>
    protected void Show(bool completed)
    {
        _checkmark.SceneObject.SetActive(completed);
        ShowAsGrey(completed);
    }

    /// <summary>
    /// A finished card is grey, and its next use may be a step that is still open, so the grey
    /// comes off before the card goes back.
    /// </summary>
    public override void ReturnToPool()
    {
        ShowAsGrey(false);
        base.ReturnToPool();
    }

    private void ShowAsGrey(bool isGrey)
    {
        foreach (Transform part in Transform) part.SceneObject.ShowAllChildrenAsGreySlow(isGrey);
    }

    /// <summary>
    /// Read while the card is built, before it is shown with a unit, so it cannot depend on that
    /// unit.
    /// </summary>
    protected abstract string Ground { get; }
    protected abstract void BuildInside();

    /// <summary>
    /// Sealed to keep the order: Inside must exist before BuildInside fills it, and the tick is
    /// made last, after whatever the derived card adds. Derived cards build through BuildInside
    /// only.
    /// </summary>
    protected sealed override void Build()
    {
        var stack = this.AsStack(0, Ground);
        stack.Padding = new(18, 18, 14, 14);
        Inside = Stack(stack, 10).RectTransform;
        BuildInside();
        _checkmark = Tick(this, Align.UpperRight, 6, 6, 42);
    }
}

/// <summary>How the hero joins.</summary>
public sealed class HeroProgressionInfoUnlockWidget : AHeroProgressionInfoWidget
{
    private HeroShardsProgressBar _shards = null!;

    public void Show(IUnitModel unit)
    {
        // Once the hero has joined, fixed values of 1 and 1 replace its shards, with numbers and
        // unlock text hidden. Only a locked hero gets its real progress and the hint where shards
        // come from.
        if (unit.IsUnlocked()) _shards.Show(unit, 1, 1, hideNumbers: true, hideUnlockText: true, showAsPartOfHreEvent: false, showAsPartOfLegEvent: false);
        else
        {
            _shards.Show(unit);
            _shards.SayWhereFrom(unit);
        }
        Show(unit.IsUnlocked());
    }

    protected override string Ground => "line";
    protected override void BuildInside() => _shards = HeroShardsProgressBar.Create(Inside, Player, ViewCommandExecutor, () =>
    {
        // It may lead to the page of an event.
        Menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        // The field is read at the tap, not when the lambda is made, so it is already set by then.
        _shards.HandleOnHeroShardClicked();
    });
}

/// <summary>All stars of one rarity, and how far that lets the hero grow.</summary>
public sealed class HeroProgressionInfoContainerWidget : AHeroProgressionInfoWidget
{
    private TextLabel _rarity = null!, _maxLevel = null!, _maxRank = null!;
    private Image _frame = null!, _rankSign = null!;
    private WidgetList<HeroProgressionInfoPromotionWidget> _promotions = null!;
    /// <summary>
    /// The rank tooltip is set up once in BuildInside but must tell of the unit shown last, so it
    /// reads this field when it opens.
    /// </summary>
    private (string UnitId, int Rank) _shownRank;

    /// <param name="current">How far the hero is; -1 for who is not there yet.</param>
    /// <returns>The last step of this rarity.</returns>
    public int Show(IUnitModel unit, int current, int first)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        var units = Player.UnitProgression;
        // Walks on while the next index has the same rarity. If 4, 5 and 6 share one and 7 does
        // not, first = 4 gives last = 6. The check against most comes first, so no index past the
        // unit's maximum is asked for.
        var (last, most, rarity) = (first, units.GetMaxProgressionLevel(unit.Id), units.GetRarityForProgressionIndex(first, unit.Id));
        while (last < most && units.GetRarityForProgressionIndex(last + 1, unit.Id) == rarity) last++;
        // Each star has a colour of its own.
        Show(current >= last);
        // Must follow the call above, which colours all that is in the card. With stars 4 to 6 and
        // current at 5 the card is not completed, and colouring it afterwards would take the grey
        // off the finished stars 4 and 5.
        for (var i = first; i <= last; i++) _promotions.Add().Show(unit, i <= current, i);
        _rarity.Say(KalnLocalization.Ui.RarityNameTerm(rarity.ToRarity()));
        _frame.Frame($"frame.{rarity}".ToLowerInvariant(), KalnVisuals.UnitRaritySmallFrameSprite(rarity.ToRarity()));
        _maxLevel.Say(KalnLocalization.HeroProgressionInfoPopupLoca.MaxXpLevel, units.GetMaxAbilityLevelForProgressionIndex(first, unit.Id).GetValue());
        // Machines gain no experience: the level is that of their abilities.
        if (unit.IsMachineOfWar()) _maxLevel.Explain("UI/HeroProgressionInfoPopup_MachinesOfWar_Title", "UI/HeroProgressionInfoPopup_MachinesOfWar_Description");
        else _maxLevel.Explain(KalnLocalization.Tooltips.HeroDetails_XpBar);
        _maxRank.SceneObject.SetActive(!unit.IsMachineOfWar());
        _rankSign.SceneObject.SetActive(!unit.IsMachineOfWar());
        // Taken at the last star of the rarity, while the level above is taken at the first. The
        // rank is therefore what the full rarity allows, even if stars are still missing.
        _shownRank = (unit.Id, units.GetMaxRankForProgressionIndex(last, unit.Id));
        _maxRank.Say(KalnLocalization.Units.RankNameTerm(_shownRank.Rank));
        (_rankSign.Sprite, _rankSign.Color) = KalnVisuals.RankSprite(_shownRank.Rank);
        return last;
    }

    protected override string Ground => "line";

    protected override void BuildInside()
    {
        var head = Row(Inside, 20);
        _rarity = Text("", "heading", head).Grow();
        _maxLevel = Text("", "caption", head);
        _rankSign = Sign("medal", "gold", head, 44);
        _maxRank = Text("", "body", head).In("gold+30").Explain((title, description) => KalnLocalization.Tooltips.HeroDetails_Rank(title, description, _shownRank.UnitId, _shownRank.Rank));
        _promotions = new(this, Inside);
        _frame = Shape.New<Image>("Frame", "frame", this).Stretch();
        // The frame is stretched over the whole card and made after its content, so it would
        // otherwise catch taps meant for the costs and tooltips beneath.
        _frame.RaycastTarget = false;
    }
}

/// <summary>One more star.</summary>
public sealed class HeroProgressionInfoPromotionWidget : PoolableWidget
{
    private const float SignSize = 34, AbilitySize = 64;

    private UnitStarsAndLaurels _stars = null!;
    private TextLabel _gain = null!;
    private SceneObject _stats = null!, _checkmark = null!;
    /// <summary>
    /// Filled once in Build, with one image for each stat that stars improve. Show looks up "dmg"
    /// and "fixedArmor" here, so both must stay among those stats, or the lookup throws.
    /// </summary>
    private readonly Dictionary<ItemStat, Image> _signs = [];
    private WidgetList<AbilityWidget> _abilities = null!;
    private string _unitId = "";
    private ProgressionCosts _costs = null!;

    public void Show(IUnitModel unit, bool isDone, int index)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        var units = Player.UnitProgression;
        _unitId = unit.Id;
        _checkmark.SetActive(isDone);
        _stars.Show(units.GetStarLevelForProgressionIndex(index, unit.Id));
        // For heroes the gain is the difference of two multipliers, not their ratio: from 1.25 to
        // 1.5 it is 0.25, not 0.2. It needs an index of at least 1.
        var gain = unit.IsMachineOfWar() ? AbilityGain.Percent(units, unit, index)
            : units.UnitStatMultiplierForProgressionIndex(index, unit.Id) - units.UnitStatMultiplierForProgressionIndex(index - 1, unit.Id);
        _gain.Say(KalnLocalization.HeroProgressionInfoPopupLoca.PctGain, gain);
        // A machine's star makes its abilities better, as a rarity does.
        _gain.Explain("UI/HeroProgressionInfoPopup_Gain_Title", $"UI/HeroProgressionInfoPopup_{(unit.IsMachineOfWar() ? "Rarity" : "Star")}Gain_Description");
        _stats.SetActive(!unit.IsMachineOfWar());
        var stats = unit.GetStats();
        (_signs[new("dmg")].Sprite, _signs[new("fixedArmor")].Sprite) = (KalnVisuals.DamageTypeSprite(stats.DamageType), KalnVisuals.ArmorTypeSprite(stats.ArmorType));
        // Heroes get no abilities here, as their stars raise stats. Their list stays empty because
        // the widgets of the last use were given back above.
        if (unit.IsMachineOfWar()) ProgressionAbilities.Show(_abilities, unit, units.GetRarityForProgressionIndex(index, unit.Id), TooltipManager);
        _costs.Show(Player, ViewCommandExecutor, unit, index);
        // Comes last so that it also reaches the ability and cost widgets just added.
        SceneObject.ShowAllChildrenAsGreySlow(isDone);
    }

    public override void ReturnToPool()
    {
        ProgressionCosts.GiveBack(this);
        base.ReturnToPool();
    }

    protected override void Build()
    {
        var row = this.AsRow(16, "pill.low");
        row.Padding = new(16, 12, 8, 8);
        _stars = UnitStarsAndLaurels.Create(row, 36).Explain((title, description) => KalnLocalization.Tooltips.HeroDetails_Stars(title, description, _unitId));
        // What grows stands before by how much.
        var stats = Row(row, 4);
        _stats = stats.SceneObject;
        foreach (var stat in StatNames.STATS_AFFECTED_BY_STAR_LEVEL_BONUS)
        {
            var (sign, color, name) = StatChange.LookOf(stat);
            _signs[stat] = Sign(sign, color, stats, SignSize).Explain(name, StatChange.TextOf(name));
            (_signs[stat].Sprite, _signs[stat].Color) = KalnVisuals.ItemStatSign(stat);
        }
        // The list has a row of its own, made before the gain, so abilities added later still
        // stand in front of it.
        _abilities = new(this, Row(row, 6), AbilitySize, AbilitySize);
        _gain = Text("", "number", row).In("green+20").Grow();
        _costs = new(this, row);
        _checkmark = Tick(this, Align.UpperLeft, -6, 6, 36).SceneObject;
    }
}

/// <summary>The next rarity, which makes abilities better.</summary>
public sealed class HeroProgressionInfoAscensionWidget : AHeroProgressionInfoWidget
{
    private const float AbilitySize = 84;
    private TextLabel _rarity = null!, _gain = null!;
    private WidgetList<AbilityWidget> _abilities = null!;
    private ProgressionCosts _costs = null!;

    public void Show(IUnitModel unit, int current, int index)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        var (units, rarity) = (Player.UnitProgression, Player.UnitProgression.GetRarityForProgressionIndex(index, unit.Id));
        _rarity.Say(KalnLocalization.Units.ColouredRarityNameTerm(rarity));
        ProgressionAbilities.Show(_abilities, unit, rarity, TooltipManager);
        _gain.Say(KalnLocalization.HeroProgressionInfoPopupLoca.PctGain, AbilityGain.Percent(units, unit, index));
        _costs.Show(Player, ViewCommandExecutor, unit, index);
        // Unlike in the container, this comes after the abilities and costs are added, because
        // here they are to turn grey together with the card.
        Show(current >= index);
    }

    public override void ReturnToPool()
    {
        ProgressionCosts.GiveBack(this);
        base.ReturnToPool();
    }

    protected override string Ground => "line.gold";

    protected override void BuildInside()
    {
        var row = Row(Inside, 16);
        Sign("up", "gold", row, 52);
        _rarity = Text("", "heading", row);
        _abilities = new(this, Row(row, 8), AbilitySize, AbilitySize);
        _gain = Text("", "number", row).In("green+20").Grow().Explain("UI/HeroProgressionInfoPopup_Gain_Title", "UI/HeroProgressionInfoPopup_RarityGain_Description");
        _costs = new(this, row);
    }
}

/// <summary>The abilities that a step makes better, by name.</summary>
internal static class ProgressionAbilities
{
    /// <summary>
    /// The rarity is that of the step, not the one the unit has now, so the icons show what the
    /// step leads to. Widgets are only added, so the caller must have given back the old ones.
    /// </summary>
    public static void Show(WidgetList<AbilityWidget> widgets, IUnitModel unit, UnitRarity rarity, ITooltipManager? tooltips)
    {
        foreach (var ability in unit.GetAbilities())
            widgets.Add().ShowUnlocked(ability.Id, ability.IsActive, rarity, anchor => tooltips?.ShowTitle(
                anchor, ArrowPosition.Down, title => KalnLocalization.Abilities.Name(title, ability.Id!, unit.IsReleasable(), ability.IsActive), useOldText: false), unit.IsReleasable());
    }
}

/// <summary>What a step takes. A tap tells where that can be found.</summary>
internal sealed class ProgressionCosts(PoolableWidget owner, Component row)
{
    private const float Size = 96;
    /// <summary>
    /// The widgets belong to the owner, which is why GiveBack can return them by the step alone.
    /// </summary>
    private readonly WidgetList<ResourceWidget> _widgets = new(owner, row, Size, Size);

    /// <summary>What a step shows, in its own colours: others may get it.</summary>
    public static void GiveBack(PoolableWidget step)
    {
        // The colours are reset while the nested widgets are still in the step. After they are
        // returned, this call would no longer reach them.
        step.SceneObject.ShowAllChildrenAsGreySlow(false);
        step.WidgetPool?.ReturnAllTrackedInstances(step, forceDestroy: MemoryGameConfigToggles.disposeHeroProgressionInfoResources);
    }

    /// <summary>
    /// Only adds widgets, so the owner must have returned its tracked ones first, as both callers
    /// do at the start of their Show. A step without costs gives null and leaves the row empty.
    /// Each tap leads to the place for its own cost.
    /// </summary>
    public void Show(UserProgression player, IViewCommandExecutor commands, IUnitModel unit, int index)
    {
        foreach (var cost in player.UnitProgression.GetUnitProgressionChangeCostsOrNull(unit.Id, index) ?? [])
            _widgets.Add().Show(cost, default, () => commands.ShowWhereToFindResourcePopup(unit, cost.Category, cost.Id!));
    }
}
