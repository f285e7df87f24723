/*
 * Tracks the effects on a unit and derives from them the grouped icons, the marks for being
 * stronger, weaker or held, and the marks for dangerous ground. Effects is the source: adding or
 * removing an entry ends in UpdateHudEffects, which rebuilds the icons and marks and then passes
 * them to the HUD. InitEffects must run before changes of values can count, because it connects
 * the unit's lists of modifications. Ground marks are computed apart from this, in
 * UpdateTileEffects, from the tiles under the unit. Updates of turns or levels for an unknown
 * effect are ignored.
 */
using KalnBattle;

namespace KalnClient;

// Effects on the unit, their icons, and the marks for all changes that make it stronger or weaker
public abstract partial class AUnitView
{
    /// <summary>
    /// Pairs each ground effect with the mark that the unit shows while standing in it.
    /// </summary>
    private static readonly (EffectType Effect, ViewEffectType View)[] _tileEffectsShownOnUnit =
    [
        (EffectType.Fire, ViewEffectType.TileFire), (EffectType.Ice, ViewEffectType.TileIce), (EffectType.Contaminated, ViewEffectType.TileContaminated),
        (EffectType.SpiderWeb, ViewEffectType.TileWeb),
    ];

    /// <summary>
    /// Holds the unit's own dictionaries, not copies, so new modifications are seen without another
    /// InitEffects. A dictionary that is replaced by a new object would no longer be seen here.
    /// </summary>
    private readonly List<GenericBuffSource> _statModifiersShownAsGenericBuff = [];
    /// <summary>
    /// Cleared and filled again rather than replaced, because AddViewEffect leaves an existing Held
    /// mark with the list it got first. The two generic lists below are reused for the same reason.
    /// </summary>
    private readonly List<UnitViewEffectContributingEffect> _holding = [];
    private readonly UnitStates _states = new();

    /// <summary>Effects that ended before the view had received them. This happens because the visuals of nested abilities can play steps in another order.</summary>
    private readonly HashSet<EntityId> _lostBefore = [];

    public OrderedDictionary<EntityId, UnitEffectState> Effects { get; } = [];
    public List<UnitEffectGroup> EffectIcons { get; private set; } = [];
    public OrderedDictionary<ViewEffectType, UnitViewEffectState> ViewEffects { get; } = [];
    public List<UnitViewEffectContributingEffect> GenericBuffEffects { get; } = [];
    public List<UnitViewEffectContributingEffect> GenericDebuffEffects { get; } = [];

    /// <summary>
    /// Empties the shown effects and connects the sources of stronger and weaker values. The source
    /// list is cleared first, as a second call would otherwise count each source twice.
    /// </summary>
    public void InitEffects()
    {
        Effects.Clear();
        EffectIcons.Clear();
        ViewEffects.Clear();
        GenericBuffEffects.Clear();
        GenericDebuffEffects.Clear();
        _statModifiersShownAsGenericBuff.Clear();
        // BlockChance has two sources, and IsChain tells their entries apart.
        _statModifiersShownAsGenericBuff.AddRange(
        [
            new(StatType.FixedArmor, FixedArmorModifications), new(StatType.Range, RangeModifications), new(StatType.Movement, MovementModifications),
            new(StatType.Attack, DamageModifications), new(StatType.BlockChance, BlockChanceModifications),
            new(StatType.BlockChance, BlockChanceAdditionalValues, IsChain: true), new(StatType.BlockDamage, BlockDamageModifications),
            new(StatType.CriticalChance, CriticalChanceModifications), new(StatType.CriticalDamage, CriticalDamageModifications),
            new(StatType.ExtraHits, ExtraHitsModifications), new(StatType.ExtraHitsMelee, ExtraHitsMeleeModifications),
            new(StatType.ExtraPierceMelee, ExtraPierceMeleeModifications), new(StatType.ExtraPierceRanged, ExtraPierceRangedModifications),
            new(StatType.ExtraRange, ExtraRangeModifications), new(StatType.ExtraMaxDamage, ExtraMaxDamageModifications),
            new(StatType.Health, MaxHealthModifications),
        ]);
    }

    public void AddEffect(
        EntityId effectId, EffectType effectType, int? remainingTurns = null, int? currentLevel = null, EntityId? bondedEntityId = null,
        EntityId? sourceEntityId = null, AbilityType? sourceAbility = null)
    {
        // The mark of an early removal is used up by the addition it belongs to. If effect 7 is
        // removed before it arrives, its addition does nothing, but a later addition of 7 works
        // again. An id that is already present keeps its first data.
        if (_lostBefore.Remove(effectId) || !Effects.TryAdd(effectId, new() { Type = effectType, CurrentLevel = currentLevel ?? 1, SourceAbility = sourceAbility })) return;
        // The turns are set through the update method and not in the initializer, so that the
        // shield's countdown follows when this effect made the shield.
        UpdateEffectTurns(effectId, remainingTurns);
        if (bondedEntityId is { } bonded) UpdateEffectBondedEntity(effectId, bonded);
        if (sourceEntityId is { } source) UpdateEffectSourceEntity(effectId, source);
        UpdateHudEffects();
    }

    public void UpdateEffectTurns(EntityId effectId, int? remainingTurns)
    {
        if (!Effects.TryGetValue(effectId, out var effect)) return;
        effect.RemainingTurns = remainingTurns;
        MarkAsChanged();
        // The turns of a shield are those of the effect that created it, so the HUD needs a
        // separate update here.
        if (effectId == ShieldCreatedByEffect) UpdateRemainingShieldTurns();
    }

    public void UpdateEffectBondedEntity(EntityId effectId, EntityId bondedEntityId)
    {
        if (Effects.TryGetValue(effectId, out var effect)) effect.BondedUnit = _views.GetActor(bondedEntityId);
    }

    public void UpdateEffectSourceEntity(EntityId effectId, EntityId sourceEntityId)
    {
        if (Effects.TryGetValue(effectId, out var effect)) effect.SourceUnit = _views.GetActor(sourceEntityId);
    }

    /// <summary>
    /// A missing level is stored as 1, but gives no flyout, because the difference of a null is
    /// null. Going from 3 to 1 gives -2, which is shown as a decrease of 2.
    /// </summary>
    public void UpdateEffectLevel(EntityId effectId, int? previousLevel, int? currentLevel)
    {
        if (!Effects.TryGetValue(effectId, out var effect)) return;
        effect.CurrentLevel = currentLevel ?? 1;
        MarkAsChanged();
        if (!StaticAbilityVisualRules.IsShowingLevelFlyout(effect.Type) || currentLevel - previousLevel is not { } change) return;
        if (change > 0) _actions.FlyoutEffectLevelIncreased(Position, effect.Type, change);
        else if (change < 0) _actions.FlyoutEffectLevelDecreased(Position, effect.Type, -change);
    }

    public void RemoveEffect(EntityId effectId)
    {
        // An unknown id is remembered, so that AddEffect can drop the effect if it arrives later.
        if (!Effects.Remove(effectId)) _lostBefore.Add(effectId);
        UpdateHudEffects();
    }

    /// <summary>
    /// Does nothing if the mark is already there or has no sprite. The turns and contributing
    /// effects of an existing mark stay as they are, so new turns need UpdateViewEffectTurns.
    /// </summary>
    public void AddViewEffect(
        ViewEffectType effectType, List<UnitViewEffectContributingEffect>? contributingEffects = null, int? remainingTurns = null,
        bool skipViewUpdate = false)
    {
        if (ViewEffects.ContainsKey(effectType) || !IsConfiguredUnitViewEffect(effectType)) return;
        ViewEffects.Add(effectType, new() { Type = effectType, RemainingTurns = remainingTurns, ContributingEffects = contributingEffects ?? [] });
        if (!skipViewUpdate) UpdateHudEffects();
    }

    public void UpdateViewEffectTurns(ViewEffectType effectType, int? remainingTurns)
    {
        if (ViewEffects.TryGetValue(effectType, out var effect)) effect.RemainingTurns = remainingTurns;
    }

    public void RemoveViewEffect(ViewEffectType effectType, bool skipHudUpdate = false)
    {
        ViewEffects.Remove(effectType);
        if (!skipHudUpdate) UpdateHudEffects();
    }

    public bool IsConfiguredUnitViewEffect(ViewEffectType effect) => KalnVisuals.HasUnitViewEffectSprite(effect);

    /// <summary>Shows whether the unit is stronger or weaker. Effects that change values count by these changes, all others by their kind.</summary>
    public void UpdateGenericBuffEffect(bool skipViewUpdate = false)
    {
        GenericBuffEffects.Clear();
        GenericDebuffEffects.Clear();
        // Effects that were found among the modifications. They are judged by their numbers alone
        // and left out of the second loop.
        HashSet<EntityId> covered = [];
        foreach (var source in _statModifiersShownAsGenericBuff)
        {
            foreach (var (id, value) in source.Modifications)
            {
                // Skips modifications whose id isn't an effect on the unit. Hidden types are
                // skipped before they count as covered, so the second loop still judges them by
                // their kind.
                if (!Effects.TryGetValue(id, out var effect) || StaticBattleRules.Effect.IsUnitEffectHiddenFromGenericBuff(effect.Type)) continue;
                covered.Add(id);
                // A change of 0 covers the effect without adding an entry, so it counts neither as
                // stronger nor as weaker. An effect with +10 attack and -1 movement gets one entry
                // in each list.
                if (value == 0) continue;
                (value > 0 ? GenericBuffEffects : GenericDebuffEffects).Add(
                    new() { EffectId = id, isStatModifier = true, StatType = source.StatType, StatValue = value, IsChain = source.IsChain });
            }
        }
        foreach (var (id, effect) in Effects)
        {
            if (covered.Contains(id)) continue;
            // The two checks are independent, so one effect can count on both sides.
            if (StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect.Type)) GenericBuffEffects.Add(new() { EffectId = id });
            if (StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect.Type) || UnitStates.IsHarmWithoutIcon(effect.Type)) GenericDebuffEffects.Add(new() { EffectId = id });
        }
        // Movement blocks from several causes are gathered under the one mark Held.
        _holding.Clear();
        foreach (var (id, effect) in Effects)
            if (effect.Type is EffectType.Vines_BlockMovement or EffectType.PinDown_BlockMovement or EffectType.Incapacitated_BlockMovement
                or EffectType.IceElementalBond_BlockMovement or EffectType.PrecisionShot_BlockMovement or EffectType.Taunted_BlockMovement) _holding.Add(new() { EffectId = id });
        Show(ViewEffectType.Held, _holding.Count > 0, _holding);
        Show(ViewEffectType.GenericBuff, HasGenericBuff(), GenericBuffEffects);
        Show(ViewEffectType.GenericDebuff, HasGenericDebuff(), GenericDebuffEffects);

        void Show(ViewEffectType type, bool hasAny, List<UnitViewEffectContributingEffect> effects)
        {
            // Passes the flag on, because adding or removing a mark otherwise calls
            // UpdateHudEffects, which calls this method again.
            if (hasAny) AddViewEffect(type, effects, skipViewUpdate: skipViewUpdate);
            else RemoveViewEffect(type, skipViewUpdate);
        }
    }

    public bool HasGenericBuff() => GenericBuffEffects.Count > 0;
    public bool HasGenericDebuff() => GenericDebuffEffects.Count > 0;

    /// <summary>Updates the icons of effects. Related effects share one.</summary>
    public void UpdateEffectIcons()
    {
        // Groups by base type, in the order in which the first effect of each group joined the
        // unit. Two effects with the same base give one icon with two ids.
        OrderedDictionary<EffectType, UnitEffectGroup> groups = [];
        foreach (var (id, effect) in Effects)
        {
            if (StaticBattleRules.Effect.IsSubEffectWithNoDescription(effect.Type) || !StaticBattleRules.Effect.HasUniqueIcon(effect.Type)) continue;
            var icon = StaticBattleRules.Effect.GetBaseEffectType(effect.Type);
            if (!groups.TryGetValue(icon, out var group)) groups.Add(icon, group = new() { IconEffectType = icon });
            group.EffectIds.Add(id);
        }
        // EffectIcons becomes a new list each time, so a reference kept from before shows the old
        // icons.
        EffectIcons = [.. groups.Values];
    }

    /// <summary>Whether an attack that is marked on the board may hit the unit where it stands.</summary>
    internal bool IsThreatened { get; private set; }

    /// <summary>Shows on the unit what burns, freezes or poisons it from the ground, unless it is immune.</summary>
    public void UpdateTileEffects()
    {
        // Needs a friendly unit that the battle query knows; one threatened tile under its feet is
        // enough.
        IsThreatened = IsFriend && _visualBattleQuery.GetEntity(Id) is { } unit && _feetTiles.Any(tile => _visualBattleQuery.GetEntity(tile.Id) is { } place && _visualBattleQuery.IsThreatened(place, unit));
        Hud.Value?.ShowAsThreatened(IsThreatened);
        foreach (var (effect, view) in _tileEffectsShownOnUnit)
        {
            if (_visualBattleQuery.IsUnitIsImmuneTo(Id, effect)) continue;
            // A web has no effect on units that can pass it.
            if ((view != ViewEffectType.TileWeb || IsHeldUpBy(effect)) && _feetTiles.LastOrDefault(tile => tile.HasEffect(effect)) is { } tile)
            {
                // If several tiles under the unit have the effect, the last one in _feetTiles
                // gives the turns.
                var turns = tile.GetEffectState(effect)?.RemainingTurns;
                AddViewEffect(view, remainingTurns: turns);
                // Needed when the mark was already there, since AddViewEffect then ignores the new
                // turns.
                UpdateViewEffectTurns(view, turns);
            }
            else RemoveViewEffect(view);
        }
    }

    internal bool IsHeldUpBy(EffectType groundEffect) => _visualBattleQuery.IsHeldUpBy(Id, groundEffect);

    /// <summary>
    /// The icons and marks are rebuilt first because the HUD call reads both. The nested update has
    /// to skip its own refresh: removing a mark would call this method again, without end.
    /// </summary>
    public void UpdateHudEffects()
    {
        UpdateEffectIcons();
        UpdateGenericBuffEffect(skipViewUpdate: true);
        Hud.Value?.ShowUnitEffects(EffectIcons, Effects, ViewEffects.Values);
        _states.Update(this);
        MarkAsChanged();
    }

    /// <summary>
    /// Sends null when no effect made the shield or that effect is no longer on the unit.
    /// </summary>
    public void UpdateRemainingShieldTurns() => Hud.Value?.UpdateRemainingShieldTurns(
        ShieldCreatedByEffect != EntityId.NO_ENTITY && Effects.TryGetValue(ShieldCreatedByEffect, out var effect) ? effect.RemainingTurns : null);

    /// <param name="Modifications">The list of changes, which is shared with the unit's values.</param>
    private sealed record GenericBuffSource(StatType StatType, OrderedDictionary<EntityId, int> Modifications, bool IsChain = false);
}
