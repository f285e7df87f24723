/*
 * Builds, selects and explains the ability buttons of one unit, and shows messages above them.
 * Show sorts the abilities, takes buttons from a pool and either selects the first or asks for a
 * choice; selecting updates the shared board selection, the look of the buttons and the text
 * beside them. Hide only sets a flag, which OnLateFrame carries out, so a Show in the same frame
 * can keep the buttons and their states. Init and SetBoardSelection have to come before Show. Each
 * button holds its own state and hands it to the tap callback together with its ability.
 */
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The abilities of the selected unit as a row of buttons: the normal attack first, then heal or repair, then the others.</summary>
public sealed class KalnAbilitySelectionHud : Behaviour
{
    /// <summary>
    /// Disabled and Blocked share the same dark tint, but only Blocked can carry an icon with the
    /// reason. Confirmable adds the check mark that asks for a second tap.
    /// </summary>
    public enum AbilityState { Normal = 0, Confirmable = 1, Disabled = 2, Blocked = 3 }

    public delegate Sprite? GetSprite(IEntity attacker, IEntity? attackerTile);
    public delegate int GetNormalAttackPiercing(IEntity attacker, IEntity? attackerTile);

    /// <summary>
    /// PlateWidth is the least width of the ability's text panel, and PlateEdges is the part of
    /// that width which its labels leave free. BesideThreat is the same for the panel of the
    /// danger.
    /// </summary>
    internal const float PlateWidth = 440, PlateEdges = 40, ThreatHeight = 62, BesideThreat = 82;
    private const float Gap = 14;

    internal TextLabel AbilityName = null!, AbilityHint = null!;

    /// <summary>The text about the danger to the hero. It has a panel of its own, because beside the ability it was mistaken for the damage that the hero deals.</summary>
    internal TextLabel Threat = null!;

    /// <summary>Returns how much higher than usual the ring has to stand.</summary>
    internal Func<float>? GetLift;

    /// <summary>Shows the description of an ability beside its icon.</summary>
    internal Action<SceneObject, IEntity, IUnitAbility>? Explain;

    /// <summary>
    /// Maps an ability to the position of its button in _allAbilityViews. Both are filled in Add
    /// and emptied in ReturnAll, and have to stay in step, because lookups use the index without
    /// checking it against the list.
    /// </summary>
    private readonly Dictionary<IUnitAbility, int> _abilityToIndexMap = [];
    private readonly List<AbilitySelectionHudImage> _allAbilityViews = [];
    private readonly Stack<AbilitySelectionHudImage> _unusedAbilityViews = [];
    /// <summary>
    /// The unit and tile for which the present buttons were built. Show compares them with its
    /// arguments to decide whether the buttons can stay.
    /// </summary>
    private EntityId _unitId, _tileId;
    private bool _wasHiddenThisFrame, _prewarmed;
    private Action<IUnitAbility, AbilityState> _abilityTappedCallback = null!;
    private GetSprite _getNormalAttackSprite = null!;
    private GetNormalAttackPiercing _getNormalAttackPiercingRatio = null!, _getNormalAttackExtraPiercingRatio = null!;
    private IVisualBattleQuery _visualBattleQuery = null!;
    private BoardSelection? _boardSelection;
    private IFlyoutManager _flyoutManager = null!;

    /// <inheritdoc cref="GameModeOptions.IsAmmunitionLimited"/>
    internal bool IsAmmunitionLimited { private get; set; }

    /// <summary>The shown buttons in their order.</summary>
    public IReadOnlyList<AbilitySelectionHudImage> Buttons => _allAbilityViews;

    public void Init(
        GetSprite? getNormalAttackSprite, GetNormalAttackPiercing? getNormalAttackPiercingRatio, GetNormalAttackPiercing? getNormalAttackExtraPiercingRatio,
        Action<IUnitAbility, AbilityState>? abilityTappedCallback, IVisualBattleQuery? visualBattleQuery, IFlyoutManager? flyoutManager) =>
        (_getNormalAttackSprite, _getNormalAttackPiercingRatio, _getNormalAttackExtraPiercingRatio, _abilityTappedCallback, _visualBattleQuery, _flyoutManager) =
            (getNormalAttackSprite!, getNormalAttackPiercingRatio!, getNormalAttackExtraPiercingRatio!, abilityTappedCallback!, visualBattleQuery!, flyoutManager!);

    /// <summary>
    /// Without a flyout manager, Fly does nothing, so late requests for messages are ignored. The
    /// board selection and the pooled buttons are kept.
    /// </summary>
    public void Dispose()
    {
        Init(null, null, null, null, null, null);
        SceneObject.SetActive(false);
    }

    public void SetBoardSelection(BoardSelection boardSelection) => _boardSelection = boardSelection;

    /// <summary>
    /// Makes two hidden buttons ahead of time, once. Add creates more if a unit has more abilities
    /// than the pool has spares.
    /// </summary>
    public void Prewarm()
    {
        if (_prewarmed) return;
        _prewarmed = true;
        for (var i = 0; i < 2; i++) _unusedAbilityViews.Push(AbilitySelectionHudImage.Create(this));
    }

    /// <summary>
    /// Abilities that match none of the three kinds are left out. For an active ability A after the
    /// attack R and before the heal H, the list grows from [R] to [R, A] and then [R, H, A]. The
    /// Min keeps the insertion valid while the list is still empty.
    /// </summary>
    public static List<IUnitAbility> Sort(IEnumerable<IUnitAbility> abilities)
    {
        List<IUnitAbility> sorted = [];
        foreach (var ability in abilities)
        {
            if (ability.IsRegularAttack) sorted.Insert(0, ability);
            else if (ability.IsRegularHeal || ability.IsRegularRepair) sorted.Insert(Math.Min(1, sorted.Count), ability);
            else if (ability.IsActiveAbility) sorted.Add(ability);
        }
        return sorted;
    }

    public void Show(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> abilities, bool selectFirstAbility)
    {
        var sorted = Sort(abilities);
        // With nothing to show, a Hide from this frame stays pending, so the ring still
        // disappears.
        if (sorted.Count == 0) return;
        // The normal attack depends on the tile from which it is made, so another tile needs new buttons.
        var isAttackElsewhere = attackerTile != null && _boardSelection?.SelectedAbility is { IsRegularAttack: true } && attackerTile.Id != _tileId;
        // The buttons survive only if Hide came earlier in the same frame, for the same unit, and
        // no attack is selected for another tile. A Show without a Hide before it always builds
        // them anew, which also resets their states.
        if (!_wasHiddenThisFrame || attacker.Id != _unitId || isAttackElsewhere)
        {
            // The old buttons go back first, so that Add can reuse them and the indices start at 0
            // again.
            ReturnAll();
            for (var i = 0; i < sorted.Count; i++) Add(attacker, attackerTile, sorted[i], i);
            if (selectFirstAbility) SelectIfPossible(sorted[0]);
            else AskForChoice(attacker);
            // Selecting arranges the row already, but AskForChoice doesn't, so the row is arranged
            // here for both cases.
            Arrange();
        }
        // Another tile or target may have been chosen.
        else DescribeSelected();
        (_wasHiddenThisFrame, _unitId, _tileId) = (false, attacker.Id, attackerTile?.Id ?? EntityId.NO_ENTITY);
        SceneObject.SetActive(true);
    }

    /// <summary>
    /// The board selection may hold an ability that has no button here or whose button isn't
    /// highlighted; the text then stays as it is.
    /// </summary>
    public void DescribeSelected()
    {
        if (_boardSelection?.SelectedAbility is { } selected && _abilityToIndexMap.TryGetValue(selected, out var index) && _allAbilityViews[index].IsSelected) Describe(selected, _allAbilityViews[index].State);
    }

    /// <summary>Hides the ring at the end of the frame, unless the abilities of the same unit are shown again before.</summary>
    public void Hide() => _wasHiddenThisFrame = true;

    /// <summary>
    /// An ability without a button changes nothing. Otherwise one button becomes selected and the
    /// rest unselected. The first selection of an ability that its owner can use on itself turns
    /// Normal into Confirmable, and selecting it again turns Confirmable into Disabled.
    /// </summary>
    public void SelectIfPossible(IUnitAbility ability)
    {
        if (ability == null || !_abilityToIndexMap.TryGetValue(ability, out var index)) return;
        for (var i = 0; i < _allAbilityViews.Count; i++)
        {
            var view = _allAbilityViews[i];
            view.SetSelectionState(i == index ? AbilitySelectionHudImage.SelectionState.Selected : AbilitySelectionHudImage.SelectionState.Unselected);
            if (i == index)
            {
                if (_boardSelection != null) _boardSelection.SelectedAbility = ability;
                if (view.State == AbilityState.Normal && IsForItself(ability)) view.SetVisualState(AbilityState.Confirmable);
                else if (view.State == AbilityState.Confirmable) view.SetVisualState(AbilityState.Disabled);
            }
            else if (ability.IsBlocked) view.SetVisualState(AbilityState.Blocked);
            else if (view.State == AbilityState.Confirmable) view.SetVisualState(AbilityState.Normal);
        }
        // The state is read after the loop, so a button that has just become Confirmable gets the
        // text for confirming.
        Describe(ability, _allAbilityViews[index].State);
    }

    // Questions about the selected unit at its present or chosen tile

    public bool HasNoValidTargetsOnBoard(IUnitAbility ability) =>
        ability.ActiveAbility is { } active && SelectedUnit is { } unit && _visualBattleQuery.IsGuaranteedToHaveNoValidTargetsOnBoard(unit, active.Type);

    /// <summary>
    /// Asks from the tile chosen for the unit, not only from the one where it stands. The answer is
    /// also false if there is no active ability or no selected unit.
    /// </summary>
    public bool HasEligibleTarget(IUnitAbility ability) =>
        ability.ActiveAbility is { } active && SelectedUnit is { } unit && _visualBattleQuery.HasValidTargetForAbility(unit, TileToActFrom, active.Type);

    /// <summary>
    /// Units on several tiles aren't checked here, since the query takes a single tile. For them,
    /// as for a missing unit or active ability, the result is the object that stands for no broken
    /// rule, never null.
    /// </summary>
    public IBrokenTargetingRule GetInvalidCasterReason(IUnitAbility ability) =>
        ability.ActiveAbility is { } active && SelectedUnit is { } unit && !unit.IsMultiTileUnitNoTypeCheck()
            ? _visualBattleQuery.GetInvalidCasterReason(unit, TileToActFrom, active.Type) : NoBrokenTargetingRule.Instance;

    /// <summary>
    /// Passes the unit both as caster and as target, with the chosen tile as its position in both
    /// roles, so the answer fits the place to which it is about to move.
    /// </summary>
    public IBrokenTargetingRule GetInvalidSelfCastingReason(IUnitAbility ability) =>
        ability.ActiveAbility is { } active && SelectedUnit is { } unit && !unit.IsMultiTileUnitNoTypeCheck()
            ? _visualBattleQuery.GetInvalidTargetReason(unit, new UnitPosition(TileToActFrom), unit, active.Type) : NoBrokenTargetingRule.Instance;

    // Messages about why an ability can't be used

    public void ShowInvalid(IUnitAbility ability, IBrokenTargetingRule brokenRule)
    {
        // The usual message "nobody in reach" would be puzzling beside an enemy, or beside a friend who needs no help.
        if (brokenRule.Type != TargetingRule.AddCasterIfAtLeastOneTarget || SelectedUnit is not { } unit || ability.ActiveAbility is not { IsEnemyTargeting: false } active)
            Fly(ability, at => _flyoutManager.ShowAbilityError(brokenRule, at, forHudUi: true));
        else if (_visualBattleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).AllTargets.Count > 0) Message(ability, text => text.Show("UI/BattleFlyout_AbilityError_NoEffectHere"));
        else FlyoutNoTargetsOnBoard(ability);
    }

    public void FlyoutNoTargetsOnBoard(IUnitAbility ability) => Fly(ability, at => _flyoutManager.ShowNoTargetsOnBoard(at, forHudUi: true));
    public void FlyoutNoTargetsInRange(IUnitAbility ability) => Fly(ability, at => _flyoutManager.ShowNoTargetsInfRange(at, forHudUi: true));
    /// <summary>
    /// An ability without a cost in ammo is reported with 0.
    /// </summary>
    public void FlyoutReduceAmmo(IUnitAbility ability) => Fly(ability, at => _flyoutManager.ShowAmmoReductionFlyout(at, ability.ActiveAbility?.AmmoCost ?? 0));
    public void ShowNotEnoughAmmo(IUnitAbility ability) => Message(ability, text => KalnLocalization.Flyouts.AbilityAmmo(text, IsAmmunitionLimited));
    public void ShowCooldown(IUnitAbility ability) => Message(ability, text => KalnLocalization.Flyouts.AbilityCooldown(text, ability.CooldownTurns));

    /// <summary>
    /// Three reasons have texts of their own. Any other effect falls back to the term of its
    /// general description.
    /// </summary>
    public void ShowBlocked(IUnitAbility ability)
    {
        var term = ability.BlockedReason switch
        {
            EffectType.Taunted_CantUseAbility => "UI/Ability_Blocked_Taunt", EffectType.Stunned_CantUseAbility => "UI/Ability_Blocked_Stunned",
            EffectType.Damaged => "UI/Ability_Blocked_Damaged", var other => KalnLocalization.UnitEffects.DescriptionTerm(other),
        };
        Message(ability, text => text.Show(term));
    }

    /// <summary>
    /// Carries out a Hide that no Show has taken back. The flag is cleared in each run, so that a
    /// Show in a later frame isn't taken for one that follows Hide in the same frame.
    /// </summary>
    protected override void OnLateFrame()
    {
        // The parent is moved, not this object, so whatever else hangs below that parent rises
        // too.
        if (GetLift?.Invoke() is { } lift) Transform.Parent!.RectTransform.AnchoredPosition = new(0, lift);
        var isHidden = _wasHiddenThisFrame;
        _wasHiddenThisFrame = false;
        if (isHidden) SceneObject.SetActive(false);
    }

    /// <summary>
    /// Forgetting the unit makes the next Show build new buttons, even for the same unit, because
    /// its id no longer matches.
    /// </summary>
    protected override void OnDisabled() => (_unitId, _tileId) = (EntityId.NO_ENTITY, EntityId.NO_ENTITY);

    private IEntity? SelectedUnit => _boardSelection?.SelectedUnit;

    /// <summary>The tile that is chosen for the selected unit, or else the one where it stands.</summary>
    internal IEntity? TileToActFrom => _boardSelection!.SelectedTile ?? _visualBattleQuery.UnitTile(SelectedUnit);

    /// <summary>
    /// Moves all shown buttons to the pool. List and map are cleared together, since an index left
    /// behind would point to a wrong button or past the end.
    /// </summary>
    private void ReturnAll()
    {
        foreach (var view in _allAbilityViews)
        {
            view.Hide();
            _unusedAbilityViews.Push(view);
        }
        _allAbilityViews.Clear();
        _abilityToIndexMap.Clear();
    }

    /// <summary>
    /// The index has to equal the number of buttons already in the list; Show ensures this by
    /// counting from 0 after ReturnAll.
    /// </summary>
    private void Add(IEntity attacker, IEntity? attackerTile, IUnitAbility ability, int index)
    {
        var view = _unusedAbilityViews.TryPop(out var spare) ? spare : AbilitySelectionHudImage.Create(this);
        var isAttack = ability.IsRegularAttack;
        view.Transform.SiblingIndex = int.MaxValue;
        // Only a normal attack gets a sprite and piercing values that depend on the tile; a null
        // sprite falls back to the ability's own. The null values hide the piercing display for
        // others. The ammo is looked up only if the ability has a cost.
        view.Show(
            ability, (isAttack ? _getNormalAttackSprite(attacker, attackerTile) : null) ?? KalnVisuals.AbilitySprite(ability),
            isAttack ? _getNormalAttackPiercingRatio(attacker, attackerTile) : null, isAttack ? _getNormalAttackExtraPiercingRatio(attacker, attackerTile) : null,
            _visualBattleQuery.GetCurrentAbilityCooldown(attacker, ability),
            ability.ActiveAbility?.AmmoCost == null ? 0 : _visualBattleQuery.GetPlayerAmmoFromMachine(attacker.Id));
        // A reused button still has its former listener, which this call replaces rather than adds
        // to.
        view.AddListener(_abilityTappedCallback);
        // Explain is read when the description opens, so it may be set after the buttons are made.
        view.TellAtRest(() => Explain?.Invoke(view.SceneObject, attacker, ability), opensByHold: true);
        view.SceneObject.Name = isAttack ? "Attack" : $"ButtonAbility_{ability.Id}";
        // Attack, heal and repair can be told apart by tutorials, while all other abilities share
        // one name.
        view.TaughtAs(
            TutorialType.AbilitySelectionButton, isAttack ? "AttackButton" : ability.IsRegularHeal ? "HealButton" : ability.IsRegularRepair ? "RepairButton" : AbilitySelectionHudImage.IdForTutorial);
        _allAbilityViews.Add(view);
        _abilityToIndexMap[ability] = index;
    }

    /// <summary>Arranges the buttons side by side, whatever their sizes. In a wide window the row ends at the text about the ability, which is beside the panel.</summary>
    internal void Arrange()
    {
        static float WidthOf(Component view) => AbilitySelectionHudImage.Size * view.Transform.LocalScale.X;
        // Takes the panel and all buttons with their gaps from the ring's width. With a ring of
        // 1000, a panel of 440, one selected button (116) and two others (87 each), the row needs
        // 130 + 101 + 101 = 332 and starts at 228. The Max keeps a row that is too long from
        // starting left of the ring.
        var x = BattleShape.IsWide ? MathF.Max(0, RectTransform.SizeDelta.X - AbilityName.Transform.Parent!.RectTransform.SizeDelta.X - _allAbilityViews.Sum(view => WidthOf(view) + Gap)) : 0;
        foreach (var view in _allAbilityViews)
        {
            var width = WidthOf(view);
            // The pivot is in the middle of the button, so half its width is added: a row from 228
            // has its first button of 116 at 286.
            view.RectTransform.AnchoredPosition = new(x + width / 2, 0);
            x += width + Gap;
        }
    }

    /// <summary>Asks the player to choose an ability for a machine, because it has no normal attack that could be chosen already.</summary>
    private void AskForChoice(IEntity unit)
    {
        // The prompt appears only if the player can act on it: a machine under human control, with
        // an action left and at least one button in the Normal state. Otherwise the panel is
        // hidden, which also removes the text of the unit shown before.
        var isWaiting = unit.IsMachine() && unit.HasActionLeft() && _visualBattleQuery.IsControlledByHumanPlayer(unit) && _allAbilityViews.Exists(view => view.State == AbilityState.Normal);
        AbilityName.Transform.Parent!.SceneObject.SetActive(isWaiting);
        ShowThreat(null);
        if (isWaiting) (AbilityName.Text, AbilityHint.Text) = (HudTexts.Get("UI/BattleHUD_ChooseAbility").ToUpperInvariant(), HudTexts.Get("UI/BattleHUD_AbilityHint_Machine"));
    }

    /// <summary>
    /// Fills the panel for one ability and fits its width to the name. It needs the board
    /// selection, from which the hints are made.
    /// </summary>
    private void Describe(IUnitAbility ability, AbilityState state)
    {
        AbilityName.Transform.Parent!.SceneObject.SetActive(true);
        AbilityHints hints = new(this, _visualBattleQuery, _boardSelection!);
        (AbilityName.Text, AbilityHint.Text) = hints.Describe(ability, state == AbilityState.Confirmable);
        ShowThreat(hints.TellThreat(ability));
        // A text with two long names gets all the space that the abilities leave free.
        var (words, free) = (AbilityName.PreferredFor(AbilityName.Text, 0).X * AbilityName.MinSize / AbilityName.FontSize, RectTransform.SizeDelta.X - _allAbilityViews.Count * (AbilitySelectionHudImage.Size + Gap));
        var plate = AbilityName.Transform.Parent!.RectTransform;
        // With a ring of 1000 and three buttons, 1000 - 3 * 130 = 610 is free: a name of 500 gives
        // a panel of 540, and one of 600 is cut from 640 to 610. The inner Max matters because
        // Math.Clamp throws if the upper limit is below the lower one.
        plate.SizeDelta = plate.SizeDelta with { X = Math.Clamp(words + PlateEdges, PlateWidth, MathF.Max(PlateWidth, free)) };
        foreach (var line in (TextLabel[])[AbilityName, AbilityHint]) line.RectTransform.SizeDelta = line.RectTransform.SizeDelta with { X = plate.SizeDelta.X - PlateEdges };
        // Has to follow the new panel width, from which a wide window derives the start of the
        // row.
        Arrange();
    }

    /// <summary>
    /// Null hides the panel and leaves its old text and size alone.
    /// </summary>
    private void ShowThreat(string? words)
    {
        var plate = Threat.Transform.Parent!.RectTransform;
        plate.SceneObject.SetActive(words != null);
        if (words == null) return;
        Threat.Text = words;
        // The limit keeps the whole panel within the ring. For a ring of 1000, words of 300 give a
        // label of 302 and a panel of 384, while long words stop at 918 and fill the 1000.
        Threat.RectTransform.SizeDelta = Threat.RectTransform.SizeDelta with { X = MathF.Min(Threat.PreferredFor(words, 0).X + 2, RectTransform.SizeDelta.X - BesideThreat) };
        plate.SizeDelta = plate.SizeDelta with { X = Threat.RectTransform.SizeDelta.X + BesideThreat };
    }

    /// <summary>The height of the danger's text above the ring.</summary>
    internal float HeightOfThreat => Threat.Transform.Parent!.SceneObject.ActiveSelf ? ThreatHeight : 0;

    /// <summary>Whether a second tap on the ability's icon uses it on its owner.</summary>
    private bool IsForItself(IUnitAbility ability) =>
        ability.ActiveAbility is { } active && (active.IsSelfCasting
            || active.TargetingOptions.CanTargetCaster && SelectedUnit is { } unit && !_visualBattleQuery.IsWasted(unit, new UnitPosition(TileToActFrom), unit, active.Type));

    private void Message(IUnitAbility ability, Action<Localize> say) => Fly(ability, at => _flyoutManager.ShowGenericMessage(say, at));

    /// <summary>
    /// Finds the button of the ability and starts the message at its middle. Without a manager, an
    /// ability or a button, no message appears.
    /// </summary>
    private void Fly(IUnitAbility ability, Action<Vector3> show)
    {
        if (_flyoutManager != null && ability != null && _abilityToIndexMap.TryGetValue(ability, out var index)) show(_allAbilityViews[index].FlyoutSource);
    }
}

/// <summary>The button of an ability.</summary>
public sealed class AbilitySelectionHudImage : Behaviour
{
    public enum SelectionState { Selected = 0, Unselected = 1 }

    /// <summary>
    /// The side of a selected button. Others are scaled by 0.75 to 87, and Arrange reads that scale
    /// to place them.
    /// </summary>
    internal const float Size = 116;

    /// <summary>The name by which tutorials find the buttons of all abilities except normal attacks, healing and repairing.</summary>
    internal const string IdForTutorial = "AbilityButton";
    private const float UnselectedScale = 0.75f;
    private static readonly Color _disabledTint = new(0.42f, 0.45f, 0.55f);

    private Image _abilityImage = null!, _blockedReason = null!, _ring = null!;
    private SceneObject _confirmAbilityIndicator = null!, _cooldownContainer = null!, _ammoContainer = null!;
    private PiercingRatioIndicatorWidget _piercingRatioIndicatorWidget = null!;
    private Localize _ammoLocalize = null!;
    private TextLabel _cooldownText = null!, _piercingRatioBuffText = null!;
    private IUnitAbility? _ability;
    private Action<IUnitAbility, KalnAbilitySelectionHud.AbilityState>? _onClickCallback;

    public KalnAbilitySelectionHud.AbilityState State { get; private set; }
    public IUnitAbility? Ability => _ability;
    /// <summary>The middle of the button, from which messages rise.</summary>
    public Vector3 FlyoutSource => RectTransform.ToWorld(new(RectTransform.Rect.Center, 0));
    /// <summary>
    /// The ring's visibility is the only record of the selection, so hiding the ring also unselects
    /// the button.
    /// </summary>
    public bool IsSelected => _ring.SceneObject.ActiveSelf;

    internal static AbilitySelectionHudImage Create(EngineObject parent)
    {
        var image = Pieces.At(Engine.Views.Shape.New<Image>("Ability", "icon", parent), Align.MiddleLeft, 0, 0, Size, Size);
        // Arrange places buttons by their middle, and scaling around it keeps them centred on the
        // row.
        image.RectTransform.Pivot = new(0.5f);
        image.RaycastTarget = true;
        var button = image.SceneObject.Add<Button>();
        var it = image.SceneObject.Add<AbilitySelectionHudImage>();
        it._abilityImage = image;
        // Has to come before any Show, which uses the child objects made here.
        it.Build();
        // The tap is connected once for the life of the button; reuse only exchanges the callback
        // that OnTap calls.
        button.Clicked.Add(it.OnTap);
        it.Hide();
        return it;
    }

    public void Show(IUnitAbility ability, Sprite? sprite, int? piercingRatio, int? extraPiercing, int cooldown, int currentAmmo)
    {
        // Set before SetVisualState, which reads the ability to find the reason for a block.
        _ability = ability;
        _abilityImage.Sprite = sprite;
        UpdatePiercingRatioIndicator(piercingRatio, extraPiercing);
        SetSelectionState(SelectionState.Unselected);

        var active = ability.ActiveAbility;
        var (isCooling, cost) = (cooldown > 0 && active != null, active?.AmmoCost);
        // The lack of ammo is ignored during a cooldown. A missing cost compares as false, so such
        // an ability never runs out: a cost of 3 with 2 left is short, null with 0 left isn't.
        var isOutOfAmmo = !isCooling && cost > currentAmmo;
        // Disabled wins over Blocked, so an ability that is both used up and blocked shows no
        // reason for the block.
        SetVisualState(
            active is { CanStillBeUsed: false } or { IsDisabled: true } || ability.IsInCooldown ? KalnAbilitySelectionHud.AbilityState.Disabled
            : isOutOfAmmo || ability.IsBlocked ? KalnAbilitySelectionHud.AbilityState.Blocked : KalnAbilitySelectionHud.AbilityState.Normal);
        _ammoContainer.SetActive(!isCooling && cost > 0);
        KalnLocalization.Ui.ResourceBar_MachinesOfWarAmmo(_ammoLocalize, currentAmmo, cost ?? 0);
        _ammoLocalize.Label.Color = isOutOfAmmo ? Engine.Views.Theme.Color("enemy") : Color.White;
        _cooldownContainer.SetActive(isCooling);
        _cooldownText.Text = cooldown.ToString();
        SceneObject.SetActive(true);
    }

    /// <param name="piercingRatio">The piercing ratio in percent; null for anything but a normal attack.</param>
    /// <param name="extraPiercing">The additional piercing ratio from other sources.</param>
    public void UpdatePiercingRatioIndicator(int? piercingRatio, int? extraPiercing)
    {
        if (piercingRatio is { } ratio) _piercingRatioIndicatorWidget.Show(ratio, extraPiercing ?? 0);
        else _piercingRatioIndicatorWidget.Hide();
        // A missing value compares as false, so null and 0 both hide the text.
        _piercingRatioBuffText.SceneObject.SetActive(extraPiercing > 0);
        if (extraPiercing > 0) _piercingRatioBuffText.Text = HudTexts.Get("UI/BattleHUD_ExtraPiercing", ("PERCENT", $"{extraPiercing}"));
    }

    public void Hide() => SceneObject.SetActive(false);
    public void AddListener(Action<IUnitAbility, KalnAbilitySelectionHud.AbilityState> onClickCallback) => _onClickCallback = onClickCallback;

    public void SetSelectionState(SelectionState state)
    {
        var isSelected = state == SelectionState.Selected;
        Transform.LocalScale = isSelected ? Vector3.One : new(UnselectedScale, UnselectedScale, 1);
        // The text keeps its size and its height above the ring, whichever ability is chosen.
        var scale = isSelected ? 1 : UnselectedScale;
        _piercingRatioBuffText.Transform.LocalScale = new(1 / scale, 1 / scale, 1);
        // Undoes the button's scale, so the offset from the middle stays 58 + 46 = 104. Selected,
        // the position is 46; unselected it is 104 / 0.75 - 58, about 80.7, and (58 + 80.7) * 0.75
        // is 104 again.
        _piercingRatioBuffText.RectTransform.AnchoredPosition = new(0, (Size / 2 + 46) / scale - Size / 2);
        _ring.SceneObject.SetActive(isSelected);
    }

    public void SetVisualState(KalnAbilitySelectionHud.AbilityState state)
    {
        State = state;
        _abilityImage.Color = state is KalnAbilitySelectionHud.AbilityState.Disabled or KalnAbilitySelectionHud.AbilityState.Blocked ? _disabledTint : Color.White;
        _confirmAbilityIndicator.SetActive(state == KalnAbilitySelectionHud.AbilityState.Confirmable);
        // A button can be Blocked merely for lack of ammo. It then has no effect to name, so the
        // icon stays hidden.
        var isBlocked = state == KalnAbilitySelectionHud.AbilityState.Blocked && _ability is { IsBlocked: true };
        _blockedReason.SceneObject.SetActive(isBlocked);
        if (isBlocked) _blockedReason.Sprite = IconArt.Get("passive", StaticBattleRules.Effect.GetBaseEffectType(_ability!.BlockedReason).ToString());
    }

    /// <summary>
    /// Passes the state at the moment of the tap, by which the receiver can tell a first tap from a
    /// confirming one.
    /// </summary>
    public void OnTap() => _onClickCallback?.Invoke(_ability!, State);

    private void Build()
    {
        // Larger than the button by 16, so the ring stands out by 8 on each side.
        _ring = Pieces.Panel("ring", this, Align.MiddleCenter, 0, 0, Size + 16, Size + 16);
        _confirmAbilityIndicator = Pieces.Sign("check", "green", this, Align.UpperRight, 6, 6, 64).SceneObject;
        _blockedReason = Pieces.At(Engine.Views.Shape.New<Image>("Reason", "icon", this), Align.UpperRight, 4, 4, 60, 60);
        (_cooldownContainer, _cooldownText) = Note("Cooldown", "title.center", Align.MiddleCenter, Size, Size);
        (_ammoContainer, var ammo) = Note("Ammo", "number.center", Align.LowerCenter, 110, 44);
        // Sits on the same object as the text, whose colour Show changes through the Label of this
        // component.
        _ammoLocalize = ammo.SceneObject.Add<Localize>();
        _piercingRatioIndicatorWidget =
            Pieces.At(Engine.Views.Shape.New<RectTransform>("Piercing", "", this), Align.LowerCenter, 0, 14, 76, 18).SceneObject.Add<PiercingRatioIndicatorWidget>();
        // The text stands above the ring, where it hides neither the icon nor the bar, and has enough space.
        (_, _piercingRatioBuffText) = Note("ExtraPiercing", "caption", Align.UpperLeft, 420, 36);
        (_piercingRatioBuffText.Color, _piercingRatioBuffText.Alignment, _piercingRatioBuffText.FontSize) = (Engine.Views.Theme.Color("green"), Align.MiddleLeft, 30);

        (SceneObject, TextLabel) Note(string name, string style, Align corner, float width, float height)
        {
            // The label is centred by default; the text about extra piercing changes that
            // afterwards. The outline keeps the words apart from the icon behind them.
            var label = Pieces.Text("", style, this, corner, 0, 0, width, height, Align.MiddleCenter);
            (label.SceneObject.Name, label.OutlineColor, label.OutlineWidth) = (name, Engine.Views.Theme.Color("ink"), 4);
            return (label.SceneObject, label);
        }
    }
}
