/*
 * Shows an enhancement of the map, lets the player choose heroes for it and applies it to the run.
 * The command gathers the enhancement, its ability and the heroes that can get it, and gives them
 * to the popup together with callbacks. The popup keeps the selection and leaves it to these
 * callbacks to judge and apply it. After a confirmation the command has the popup hide, following
 * a pause if heroes recover, and the caller is told once it is hidden.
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
    /// Created at the first access and kept from then on, so Show has to reset what an earlier
    /// showing has left.
    /// </summary>
    public IMenu<MachinesOfWarEventApplyEnhancementPopup> machinesOfWarEnhancement => field ??= Create<MachinesOfWarEventApplyEnhancementPopup>();
}

/// <summary>An enhancement on the map: its effect, and the heroes that can get it.</summary>
public sealed class MachinesOfWarEventApplyEnhancementPopup : PanelPopup
{
    /// <param name="SelectableUnits">The heroes with the enhancements that they already have.</param>
    public sealed record SelectUnitsViewData(List<(UnitModelWithHealth Unit, List<MachineOfWarEventEnhancementType> Enhancements)> SelectableUnits, int UnitAmountToSelect);

    /// <param name="AbilityConfig">The configuration of the ability that the enhancement gives.</param>
    /// <param name="ExistingStack">How often the run already has the enhancement.</param>
    /// <param name="SelectUnits">The heroes to choose from; null for an enhancement that is not given to single heroes.</param>
    /// <param name="Npc">The unit that joins the player; null for none.</param>
    public sealed record ViewData(
        MachineOfWarEnhancementConfig Config, StatefulAbilityConfiguration? AbilityConfig, int ExistingStack, SelectUnitsViewData? SelectUnits, IUnitModel? Npc,
        Action<Localize, List<UnitModelWithHealth>> SayDisclaimer, Func<List<UnitModelWithHealth>, bool> CanConfirm, Action<List<UnitModelWithHealth>> OnConfirm);

    private const float IconSize = 220, CardWidth = 196, CardHeight = 244, MostHeight = 490, LightSize = 760;

    /// <summary>
    /// The callbacks get this very list and not a copy. Show clears it, so whoever needs the choice
    /// for longer must copy it, as the command does with the ids.
    /// </summary>
    private readonly List<UnitModelWithHealth> _selectedHeroes = [];
    /// <summary>
    /// The cards by the id of their unit, so that a choice or a recovery finds the card to change.
    /// </summary>
    private readonly Dictionary<string, HeroWidgetData> _cards = [];
    private Localize _title = null!, _description = null!, _info = null!, _stacking = null!, _question = null!, _disclaimer = null!;
    private Image _icon = null!, _sign = null!;
    private SceneObject _selection = null!, _noOne = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<WrappedHeroWidget> _heroes = null!;
    private MachineOfWarEventEnhancementUnitWidget _npc = null!;
    /// <summary>
    /// Used both by the button, to say why it is off, and by the command when a confirmation is
    /// refused.
    /// </summary>
    internal const string NobodyChosen = "UI/MoW_Confirm_Locked_Flyout";

    private Button _confirm = null!;
    private ViewData _data = null!;
    /// <summary>
    /// Set when a confirmation is accepted and reset by the next Show. Until then taps on heroes,
    /// closing and a second confirmation have no effect.
    /// </summary>
    private bool _isApplying;

    /// <summary>The place from which the enhancement flies to the list of the run's enhancements.</summary>
    public Vector3 EnhancementSourcePosition => _icon.Transform.Position;
    public SceneObject ConfirmButton => _confirm.SceneObject;

    /// <summary>
    /// For these types the cards show health, and choosing a hero previews its recovery.
    /// </summary>
    private bool IsHealing => _data.Config.Type is MachineOfWarEventEnhancementType.Heal or MachineOfWarEventEnhancementType.Resurrect;

    public void Show(ViewData data)
    {
        // The popup is used again and again, so the widgets of the last showing must go back
        // before new ones are added.
        ReturnAllTrackedInstancesToPool();
        (_data, _isApplying, ShouldCloseOnBackButtonTap) = (data, false, true);
        // Confirm hides this button, so it has to come back for the next enhancement.
        CloseButton.SceneObject.SetActive(true);
        _selectedHeroes.Clear();
        _cards.Clear();
        var gift = data.Config;
        KalnLocalization.MachinesOfWar.EnhancementName(_title, gift.Type, useUnitEffectTerm: true);
        KalnLocalization.MachinesOfWar.EnhancementDescription(_description, gift, data.AbilityConfig, useUnitEffectTerm: true);
        KalnLocalization.MachinesOfWar.EnhancementInfo(_info, gift.Type);
        _stacking.SceneObject.SetActive(data.ExistingStack > 0);
        KalnLocalization.MachinesOfWar.EnhancementStackingText(_stacking, data.ExistingStack);
        // The call fills in the question and also tells whether there is one to show.
        _question.SceneObject.SetActive(KalnLocalization.MachinesOfWar.EnhancementCtaText(_question, gift, data.AbilityConfig));
        _icon.Sprite = KalnVisuals.MowEnhancementIcon(gift.Type);
        _sign.Sprite = KalnVisuals.MowEnhancementSign(gift.Type);
        // The heroes' cards need the size that their parents only have once the popup is shown.
        AnimateShow();
        ShowHeroes(data.SelectUnits);
        _npc.SceneObject.SetActive(data.Npc != null);
        if (data.Npc is { } npc) _npc.Show(npc);
        // Comes last, because it needs the new data and the emptied selection to set the button,
        // its words and the disclaimer.
        ShowPick();
    }

    /// <summary>The popup can't be closed while the recovery of heroes is being shown.</summary>
    public override void HandleOnCloseTapped()
    {
        // The command hides the popup with AnimateHide and so does not pass through this check.
        if (!_isApplying) base.HandleOnCloseTapped();
    }

    public void ShowHealEffect(List<UnitModelWithHealth> units) => ShowRecovery(units, isResurrecting: false);
    public void ShowResurrectEffect(List<UnitModelWithHealth> units) => ShowRecovery(units, isResurrecting: true);

    /// <summary>Shows the recovery of the chosen heroes.</summary>
    private void ShowRecovery(List<UnitModelWithHealth> units, bool isResurrecting)
    {
        // The units carry their health after the recovery, as the event returned it. Those without
        // a card here are passed over.
        SoundPlayer.Instance?.OnUpgradeApplied();
        foreach (var unit in units)
            if (_cards.TryGetValue(unit.UnitModel.Id, out var card))
            {
                // The card's data is updated even if no widget shows it at the moment. The effects
                // below need the widget.
                card.UpdateHealth(unit.RemainingHealth, animate: true, updateDeathState: true);
                if (card.Widget == null) continue;
                card.Widget.Pop(from: 1.2f);
                card.Widget.ShowHealEffect(isResurrecting);
            }
    }

    protected override void Build()
    {
        _title = Text("", "title.center", Body).SceneObject.Add<Localize>();
        var place = Shape.New<RectTransform>("Gift", "", Body).Size(0, IconSize + 20);
        Light("green/60", place, Align.MiddleCenter, 0, 0, LightSize, LightSize * 0.8f, "rays").Spin(5);
        _icon = Picture(null, place, Align.MiddleCenter, 0, 0, IconSize, IconSize);
        _description = Text("", "body.center", Body).SceneObject.Add<Localize>();
        _info = Text("", "caption.center", Body).SceneObject.Add<Localize>();
        _stacking = Text("", "caption.center", Body).In("green+25").SceneObject.Add<Localize>();
        _question = Text("", "heading", Body).SceneObject.Add<Localize>();
        var selection = Stack(Body, 12);
        _selection = selection.SceneObject;
        Text("UI/MoW_Map_AsAtStart", "caption", selection);
        var list = Scroll(selection, CardWidth, 16);
        // The list lies inside the scroll view, so the component is found on its parent.
        _scroll = ((RectTransform)list.RectTransform.Parent!).Get<ScrollRect>()!;
        _heroes = new(this, list, CardWidth, CardHeight);
        _noOne = Text("UI/MoW_Map_NoHeroes", "body.center", selection).SceneObject;
        _npc = MachineOfWarEventEnhancementUnitWidget.Create(Body, this);
        _disclaimer = Text("", "caption.center", Body).In("gold+30").SceneObject.Add<Localize>();
        // The reason is worked out when it is asked for. Build runs without any data, so _data
        // must not be read here directly.
        _confirm = Act("UI/MoW_Map_Gift_Confirm", "button.primary", Body, () => Confirm(), "check").Main().Breathe(0.012f).TellWhyNot(() => _data.CanConfirm(_selectedHeroes) ? null : NobodyChosen);
        _confirm.SceneObject.Add<Irrevocable>();
        // The button's own background is an image too and has to be left out, or the sign's
        // picture would replace it.
        _sign = _confirm.GetInChildren<Image>(inactive: true).First(it => it != _confirm.Get<Image>());
    }

    /// <summary>
    /// Null hides the whole selection, while an empty list shows the text that there are no heroes
    /// in place of the cards.
    /// </summary>
    private void ShowHeroes(SelectUnitsViewData? choice)
    {
        _selection.SetActive(choice != null);
        if (choice == null) return;
        _noOne.SetActive(choice.SelectableUnits.Count == 0);
        _scroll.SceneObject.SetActive(choice.SelectableUnits.Count > 0);
        foreach (var (hero, enhancements) in choice.SelectableUnits)
        {
            // The tap handler keeps the same hero object that goes into the selection, so a second
            // tap finds it there and takes it out again.
            HeroWidgetData card = new()
            {
                unitModel = hero.UnitModel, isRewardPreview = true, onHeroTapped = (_, _) => HandleHeroTapped(hero), Health = (hero.MaxHealth, hero.RemainingHealth), MowEnhancements = enhancements,
            };
            _cards[hero.UnitModel.Id] = card;
            var widget = _heroes.Add();
            widget.Load(card);
            if (IsHealing) widget.HeroWidget.LoadHealthPreview(hero.MaxHealth, hero.RemainingHealth);
        }
        // The height can be fitted only after the cards have been added. It grows with them up to
        // MostHeight, beyond which the list scrolls.
        _scroll.FitHeight(MostHeight);
        _scroll.ScrollToTop();
    }

    private void HandleHeroTapped(UnitModelWithHealth hero)
    {
        if (_isApplying || _data.SelectUnits is not { } choice) return;
        // A tap on a chosen hero takes it back. If one hero is wanted and A is chosen, a tap on B
        // drops A and takes B. If two are wanted and A and B are chosen, a tap on C does nothing
        // until one of them is taken back.
        if (_selectedHeroes.Contains(hero)) Pick(hero, false);
        else
        {
            // When only one hero can be chosen, a tap on another one changes the choice.
            if (choice.UnitAmountToSelect == 1 && _selectedHeroes.Count == 1) Pick(_selectedHeroes[0], false);
            if (_selectedHeroes.Count >= choice.UnitAmountToSelect) return;
            Pick(hero, true);
        }
        ShowPick();
    }

    /// <summary>
    /// Keeps the selection and the card in step. The hero must have a card from ShowHeroes, or the
    /// lookup throws.
    /// </summary>
    private void Pick(UnitModelWithHealth hero, bool isPicked)
    {
        if (isPicked) _selectedHeroes.Add(hero);
        else _selectedHeroes.Remove(hero);
        var card = _cards[hero.UnitModel.Id];
        card.SetSelectionVisibility(isPicked);
        if (card.Widget != null) card.Widget.SetRemoveMarkerVisibility(isPicked);
        // A hero with 30 of 100 health is shown with 100 while chosen and with 30 again when taken
        // back. This is a preview and does not change the hero.
        if (IsHealing) card.UpdateHealthPreview(isPicked ? hero.MaxHealth : hero.RemainingHealth, animate: true, updateDeathState: true);
    }

    private void ShowPick()
    {
        // The button merely looks switched off when nothing can be confirmed. It still takes taps,
        // so that it can tell the reason.
        var words = LightConfirm(_data.CanConfirm(_selectedHeroes));
        if (_data.SelectUnits is { SelectableUnits.Count: > 0 } choice) words.Say(KalnLocalization.MachinesOfWar.EnhancementConfirmButtonUnitAmount, _selectedHeroes.Count, choice.UnitAmountToSelect);
        else words.Say("UI/MoW_Map_Gift_Confirm");
        // The callback writes the text first, and the label is then shown only if some text has
        // come out.
        _data.SayDisclaimer(_disclaimer, _selectedHeroes);
        _disclaimer.SceneObject.SetActive(_disclaimer.Label.Text.Length > 0);
    }

    /// <summary>
    /// Returns the button's label, so that ShowPick can set its words. Confirm needs just the look
    /// and leaves the words as they are.
    /// </summary>
    private TextLabel LightConfirm(bool isUsable)
    {
        _confirm.Style(isUsable ? "button.primary" : "button.off").Main();
        var color = isUsable ? "goldText" : "muted";
        _sign.Color = Theme.Color(color);
        return _confirm.GetInChildren<TextLabel>(inactive: true)[0].In(color);
    }

    private void Confirm()
    {
        // Ignores a second tap, and also one that comes when the popup has only just opened.
        if (_isApplying || HasJustOpened) return;
        // The lock is set before the command is called, because the command starts the recovery at
        // once and the player must not close the popup or change the choice meanwhile.
        _isApplying = _data.CanConfirm(_selectedHeroes);
        ShouldCloseOnBackButtonTap = !_isApplying;
        if (_isApplying)
        {
            LightConfirm(false);
            CloseButton.SceneObject.SetActive(false);
        }
        // Called even when the choice can't be confirmed, since it is the command that tells the
        // player why.
        _data.OnConfirm(_selectedHeroes);
    }
}

/// <summary>The unit that joins the player, with its health, damage and abilities.</summary>
public sealed class MachineOfWarEventEnhancementUnitWidget : Behaviour
{
    private const float CardWidth = 196, CardHeight = 244, AbilitySize = 92, NumberWidth = 180;

    private IWidgetOwner _owner = null!;
    private WidgetList<WrappedHeroWidget> _card = null!;
    private WidgetList<UnitTraitsWidget> _traits = null!;
    private WidgetList<AbilityWidget> _abilities = null!;
    private TextLabel _name = null!;
    private UnitStatsWidget _stats = null!;

    /// <param name="owner">Returns the widgets to the pool.</param>
    public static MachineOfWarEventEnhancementUnitWidget Create(EngineObject parent, IWidgetOwner owner)
    {
        // The card, traits and abilities are lists without entries at first. Show fills them for a
        // unit.
        var whole = Stack(parent, 18, "line");
        whole.Padding = new(20, 20, 20, 20);
        var it = whole.SceneObject.Add<MachineOfWarEventEnhancementUnitWidget>();
        it._owner = owner;
        var head = Row(whole, 24);
        it._card = new(owner, head, CardWidth, CardHeight);
        var words = Stack(head, 12).Grow();
        it._name = Text("", "heading", words);
        it._traits = new(owner, words);
        it._abilities = new(owner, Row(words, 14), AbilitySize, AbilitySize);
        it._stats = UnitStatsWidget.Create(whole, NumberWidth);
        return it;
    }

    /// <summary>
    /// Adds widgets without removing earlier ones. It relies on the owner having returned those to
    /// the pool, which the popup does at the start of its own Show.
    /// </summary>
    public void Show(IUnitModel unit)
    {
        var card = _card.Add();
        // The words already stand in the row when the card is added, so the card has to be moved
        // in front of them.
        card.Transform.SiblingIndex = 0;
        card.Load(new()
        {
            unitModel = unit, isRewardPreview = true, Options = new(HideRank: true, false, false),
            onHeroTapped = (data, model) => _owner.TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(data.Widget!.TooltipAnchor, model, null),
        });
        card.TellAtRest();
        _name.Say(KalnLocalization.Units.UnitShortNameTerm(unit.Id));
        _traits.Add().Show(unit);
        _stats.Show(unit.GetStats(), unit.GetProperties().Traits ?? []);
        foreach (var ability in unit.GetSortedAbilities())
        {
            // Abilities without an id are left out, as are those that a player can't use. Active
            // and triggered abilities are judged by separate rules.
            if (ability.Id is not { } id || !(ability.IsActive ? StaticBattleRules.ActiveAbility.IsPlayerUsable(id) : StaticBattleRules.TriggeredAbility.IsPlayerUsable(id))) continue;
            _abilities.Add().ShowUnlocked(id, ability.IsActive, unit.GetRarity(), anchor => Explain(anchor, unit, id), isReleased: true);
        }
    }

    /// <summary>
    /// The tooltip is filled when it is opened, with the ability's first level and a note on
    /// scaling.
    /// </summary>
    private void Explain(SceneObject anchor, IUnitModel unit, string ability) => _owner.TooltipManager?.ShowTitleDescriptionText(anchor, ArrowPosition.Down, (title, description, info) =>
    {
        KalnLocalization.Tooltips.AbilityFirstLevel(title, description, ability, unit.GetAbilityConfig(ability), unit.Id);
        KalnLocalization.MachinesOfWar.EnhancementScalingDisclaimer(info);
    });
}

/// <summary>Lets the player take an enhancement of the map, and calls back with the chosen heroes when the popup has closed.</summary>
public sealed class ShowMachinesOfWarApplyEnhancementPopupCommand(MenuSystems menus)
{
    /// <summary>
    /// How long the recovery stays visible before the popup hides by itself.
    /// </summary>
    private const float SecondsToRecover = 2;

    private IMachinesOfWarEventProgression Event => menus.Player.MachinesOfWarEventProgression;

    public void Execute(int nodeIndex, OnEnhancementConfirmed onEnhancementConfirmed)
    {
        // Without a current tier, or if the node has no enhancement, nothing is shown and the
        // callback is not called.
        if (Event.GetCurrentTier() is not { } tier || Event.GetEnhancementConfig(tier, nodeIndex) is not { } gift) return;
        // An enhancement that does not stack is given a count of 0, which also hides the popup's
        // stacking text.
        var (stack, ability) = (gift.Stacks ? Event.GetEnhancementStack(gift.Type, includeUnitTargetingEnhancements: false) : 0, GetAbilityConfig(menus.Player.UnitProgression, gift));
        // An amount that is missing or not above zero means that no heroes are chosen. For a
        // resurrection GetUnits lists the dead, otherwise the living, and it leaves out heroes
        // that already have an enhancement which does not stack. Healing puts wounded heroes
        // before unhurt ones, and within both groups the stronger come first.
        MachinesOfWarEventApplyEnhancementPopup.SelectUnitsViewData? choice = gift.UnitAmount is > 0 and var amount ? new(GetUnits(tier, gift), amount) : null;
        // A unit can join only when no heroes are to be chosen and the ability names one.
        var npc = choice == null && ability?.TryGetStringConstant(AbilityConstantType.unitId, out var unitId) == true ? menus.Player.UnitProgression.GetNpcUnit(unitId) : null;
        menus.machinesOfWarEnhancement.Get()!.Show(new(
            gift, ability, stack, choice, npc, (text, units) => SayDisclaimer(text, gift, ability, stack, choice, units), units => CanConfirm(choice, units),
            units => OnConfirm(gift, units, tier, nodeIndex, choice, onEnhancementConfirmed)));
    }

    /// <summary>The ability that an enhancement gives, whose numbers appear in the enhancement's text.</summary>
    public static StatefulAbilityConfiguration? GetAbilityConfig(IUnitProgression units, MachineOfWarEnhancementConfig gift) =>
        gift.AbilityId is { } ability ? units.GetAbilityConfig(ability, new AbilityState(1)) : null;

    /// <summary>The heroes that can get the enhancement: the most wounded first, then the strongest.</summary>
    private List<(UnitModelWithHealth, List<MachineOfWarEventEnhancementType>)> GetUnits(int tier, MachineOfWarEnhancementConfig gift) =>
    [
        .. Event.GetAvailableUnits(tier, null).Where(unit => unit.MaxHealth > 0 && unit.IsDead() == (gift.Type == MachineOfWarEventEnhancementType.Resurrect))
            .Select(unit => (Unit: unit, Enhancements: Event.GetEnhancementsForUnit(unit.UnitModel.Id))).Where(it => gift.Stacks || !it.Enhancements.Contains(gift.Type))
            .OrderBy(it => gift.Type == MachineOfWarEventEnhancementType.Heal && it.Unit.IsFullHealth()).ThenByDescending(it => it.Unit.UnitModel.GetPower()),
    ];

    private static void SayDisclaimer(
        Localize text, MachineOfWarEnhancementConfig gift, StatefulAbilityConfiguration? ability, int stack, MachinesOfWarEventApplyEnhancementPopup.SelectUnitsViewData? choice,
        List<UnitModelWithHealth> selected)
    {
        // The cases are tried in order: nobody to revive, then healing spent on unhurt heroes
        // alone, then the usual text. The second also asks for at least one chosen hero, because
        // TrueForAll is true for an empty list.
        if (gift.Type == MachineOfWarEventEnhancementType.Resurrect && choice is not { SelectableUnits.Count: > 0 }) text.Show("UI/mow_enhancement_disclaimer_NoOneDead");
        else if (gift.Type == MachineOfWarEventEnhancementType.Heal && selected.Count > 0 && selected.TrueForAll(unit => unit.IsFullHealth())) text.Show("UI/mow_enhancement_disclaimer_NoEffect");
        else KalnLocalization.MachinesOfWar.EnhancementDisclaimer(text, gift, ability, stack);
    }

    /// <summary>
    /// If there is nobody to choose, the enhancement can be taken all the same, so the player is
    /// not held up at the node. Otherwise one hero is enough, even where two could be chosen.
    /// </summary>
    private static bool CanConfirm(MachinesOfWarEventApplyEnhancementPopup.SelectUnitsViewData? choice, List<UnitModelWithHealth> selected) =>
        choice is not { SelectableUnits.Count: > 0 } || selected.Count > 0;

    private void OnConfirm(
        MachineOfWarEnhancementConfig gift, List<UnitModelWithHealth> selected, int tier, int node, MachinesOfWarEventApplyEnhancementPopup.SelectUnitsViewData? choice, OnEnhancementConfirmed onConfirmed)
    {
        var popup = menus.machinesOfWarEnhancement.Get()!;
        // The popup calls this for every confirmation, including those without a choice, so the
        // check has to stand before anything is applied.
        if (!CanConfirm(choice, selected))
        {
            menus.FlyoutManager?.ShowGenericMessage(MachinesOfWarEventApplyEnhancementPopup.NobodyChosen, popup.ConfirmButton);
            return;
        }
        // Ids and position are taken now, while the popup is still on screen. The callback runs
        // after it has hidden, and the selection belongs to the popup.
        var (units, from) = (selected.ConvertAll(unit => unit.UnitModel.Id), popup.EnhancementSourcePosition);
        // Subscribed before any hiding begins, so that its end can't be missed. The subscription
        // holds for one hiding.
        popup.SubscribeOneShotToFinishedHiding(_ => onConfirmed(tier, node, from));
        // Healing and resurrection return the recovered heroes, whose new health the popup then
        // shows on the cards. The other types have nothing to show there.
        switch (gift.Type)
        {
            case MachineOfWarEventEnhancementType.Heal: popup.ShowHealEffect(Event.ApplyHealEnhancement(units, tier, node)); break;
            case MachineOfWarEventEnhancementType.Resurrect: popup.ShowResurrectEffect(Event.ApplyResurrectEnhancement(units, tier, node)); break;
            default: Event.ApplyGenericEnhancement(units, tier, node); break;
        }
        // Recovering heroes get two seconds on screen before the popup hides, and closing by hand
        // is blocked in that time. Other enhancements hide it at once.
        if (gift.Type is MachineOfWarEventEnhancementType.Heal or MachineOfWarEventEnhancementType.Resurrect)
            Tween.Pause(SecondsToRecover).OnDone(() => menus.machinesOfWarEnhancement.Try(static it => it.AnimateHide()));
        else popup.AnimateHide();
    }
}
