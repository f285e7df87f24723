/*
 * Keeps a unit's battle stats on the client and changes them as steps of the battle stream are
 * shown. UpdateStats walks the tags of a step in order and looks each one up in three tables: one
 * sets plain values and totals, one stores what a single entity contributes, one sets overrides.
 * Values for the first two pass through Latest, so a step shown late can't undo a newer one. The
 * update methods store the value, then refresh the HUD if there is one, derived flags such as
 * CanBlock and the registered listeners. Tag order matters, because derived flags are computed
 * from what is stored so far.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>The values that the visuals of abilities store with a unit.</summary>
public enum VisualUnitStat { StarPowerIntensity = 0, RapidShotIndex = 1, HeadClaimerActivations = 2 }

// The stats as far as the stream has been shown
public abstract partial class AUnitView
{
    public int Damage { get; private set; }
    /// <summary>
    /// The total arrives under its own tag and is not summed from DamageModifications, which only
    /// tells which entity contributes how much. The other pairs of a total and a dictionary work
    /// the same way, so a change to one doesn't update the other.
    /// </summary>
    public int DamageModification { get; private set; }
    public OrderedDictionary<EntityId, int> DamageModifications { get; } = [];
    /// <summary>
    /// Without an override its Value is null and IsModifiable is true. UpdateOverride restores that
    /// state when the override ends.
    /// </summary>
    public StatOverrideData DamageOverride { get; } = new();
    public DamageType DamageType { get; private set; }
    public int Movement { get; private set; }
    public int MovementModification { get; private set; }
    public OrderedDictionary<EntityId, int> MovementModifications { get; } = [];
    public StatOverrideData MovementOverride { get; } = new();
    public int Range { get; private set; }
    public int RangeModification { get; private set; }
    public OrderedDictionary<EntityId, int> RangeModifications { get; } = [];
    public int InitialHealth { get; private set; }
    /// <summary>
    /// Calculated on each read, so it follows both parts: an InitialHealth of 100 with a
    /// modification of -20 gives 80. Health is stored as received and is not clamped to it here.
    /// </summary>
    public int MaximumHealth => InitialHealth + MaxHealthModification;
    public int Health { get; private set; }
    public int MaxHealthModification { get; private set; }
    public OrderedDictionary<EntityId, int> MaxHealthModifications { get; } = [];
    /// <summary>
    /// Depends on the maximum and not on Armor, so it stays true after the armour has been shot
    /// down to 0. A base of 2 with a modification of -2 gives false.
    /// </summary>
    public bool HasArmor => MaxArmor + MaxArmorModification > 0;
    public int MaxArmor { get; private set; }
    public int MaxArmorModification { get; private set; }
    public int Armor { get; private set; }
    public DamageType ArmorType { get; private set; }
    /// <summary>
    /// Kept up to date by both fixed armour updates, as the sum of FixedArmor and
    /// FixedArmorModification being above 0.
    /// </summary>
    public bool HasFixedArmor { get; private set; }
    public int FixedArmor { get; private set; }
    public int FixedArmorModification { get; private set; }
    public OrderedDictionary<EntityId, int> FixedArmorModifications { get; } = [];
    /// <summary>
    /// At most one of HasFriendlyShield and HasEnemyShield is true. Both are false once Shield or
    /// MaxShield drops below 1, whatever ShieldIsFriendly still says.
    /// </summary>
    public bool HasFriendlyShield => MaxShield >= 1 && Shield >= 1 && ShieldIsFriendly;
    public bool HasEnemyShield => MaxShield >= 1 && Shield >= 1 && !ShieldIsFriendly;
    public EntityId ShieldCreatedByEffect { get; private set; }
    public int MaxShield { get; private set; }
    public int Shield { get; private set; }
    /// <summary>
    /// Filled from one of two tags, for an active or a triggered ability. Null means that the
    /// source is unknown, which is also the state right after a new ShieldCreatedByEffect value.
    /// </summary>
    public AbilityType? ShieldSource { get; private set; }
    public int PoisonedExtraDmg { get; private set; }
    public int MarkedExtraDmg { get; private set; }
    /// <summary>
    /// A stored result of UpdateCanBlock. Code that changes a block chance, a block damage or one
    /// of their additional values has to call that method afterwards.
    /// </summary>
    public bool CanBlock { get; private set; }
    public int BlockChance { get; private set; }
    public int BlockChanceModification { get; private set; }
    public StatOverrideData BlockChanceOverride { get; } = new();
    public OrderedDictionary<EntityId, int> BlockChanceModifications { get; } = [];
    /// <summary>
    /// Block chances that count separately from BlockChance. Each belongs with the entry of the
    /// same entity in BlockDamageAdditionalValues, and UpdateCanBlock only accepts such pairs.
    /// </summary>
    public OrderedDictionary<EntityId, int> BlockChanceAdditionalValues { get; } = [];
    public int BlockDamage { get; private set; }
    public int BlockDamageModification { get; private set; }
    public OrderedDictionary<EntityId, int> BlockDamageModifications { get; } = [];
    public OrderedDictionary<EntityId, int> BlockDamageAdditionalValues { get; } = [];
    /// <summary>
    /// True while CriticalChance and its modification add up to more than 0; both of their update
    /// methods recalculate it.
    /// </summary>
    public bool CanDealCriticalDamage { get; private set; }
    public int CriticalChance { get; private set; }
    public int CriticalChanceModification { get; private set; }
    public OrderedDictionary<EntityId, int> CriticalChanceModifications { get; } = [];
    public int CriticalDamage { get; private set; }
    public int CriticalDamageModification { get; private set; }
    public OrderedDictionary<EntityId, int> CriticalDamageModifications { get; } = [];
    public OrderedDictionary<AbilityVarOrConst, int> ActiveAbilityVariableModifications { get; } = [];
    public int ExtraHitsModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraHitsModifications { get; } = [];
    public int ExtraHitsMeleeModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraHitsMeleeModifications { get; } = [];
    public int ExtraPierceMeleeModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraPierceMeleeModifications { get; } = [];
    public int ExtraPierceRangedModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraPierceRangedModifications { get; } = [];
    /// <summary>
    /// Holds the total of the extra range modification, although its name lacks the suffix of the
    /// neighbouring totals. The contributions are in ExtraRangeModifications.
    /// </summary>
    public int ExtraRange { get; private set; }
    public int Ammo => 0;

    public OrderedDictionary<EntityId, int> MaxArmorModifications { get; } = [];
    public OrderedDictionary<EntityId, int> ExtraMaxDamageModifications { get; } = [];
    public OrderedDictionary<EntityId, int> ExtraRangeModifications { get; } = [];
    public bool HasShield => MaxShield >= 1 && Shield > 0;
    public bool ShieldIsFriendly { get; private set; }
    public bool IsDeathPrevented { get; private set; }
    public bool ActionsAvailable { get; private set; }
    /// <summary>
    /// Stays true until the stream sends its tag with a value other than 1.
    /// </summary>
    public bool PlayDeathAnimationOnHit { get; private set; } = true;

    /// <summary>The initial size of the squad; 1 for a single unit.</summary>
    public int InitialMembers { get; private set; }
    public int AliveMembers { get; private set; }

    /// <summary>This value in a change means that the contribution or the override ends.</summary>
    private const int Removed = int.MinValue;

    /// <summary>The actions for the tags of a stat step.</summary>
    private static readonly Dictionary<TagKey, Action<AUnitView, int>> _statTagsHandler = new()
    {
        [TagKey.UnitStats_IsBoss] = (unit, v) => unit.UpdateIsBoss(v),
        [TagKey.UnitStats_PreventDeath] = (unit, v) => unit.UpdateIsDeathPrevented(v),
        [TagKey.UnitStats_RemainingHealth] = (unit, v) => unit.UpdateRemainingHealth(v),
        [TagKey.UnitStats_InitRemainingHealth] = (unit, v) => unit.UpdateRemainingHealth(v),
        [TagKey.UnitStats_MaxHealth] = (unit, v) => unit.UpdateMaxHealth(v),
        [TagKey.UnitStats_MaxHealth_Modification] = (unit, v) => unit.UpdateMaxHealthModification(v),
        [TagKey.UnitStats_RemainingArmor] = (unit, v) => unit.UpdateRemainingArmor(v),
        [TagKey.UnitStats_InitRemainingArmor] = (unit, v) => unit.UpdateRemainingArmor(v),
        [TagKey.UnitStats_MaxArmor] = (unit, v) => unit.UpdateMaxArmor(v),
        [TagKey.UnitStats_FixedArmor] = (unit, v) => unit.UpdateFixedArmor(v),
        [TagKey.UnitStats_FixedArmor_Modification] = (unit, v) => unit.UpdateFixedArmorModification(v),
        [TagKey.UnitStats_MaxArmor_Modification] = (unit, v) => unit.UpdateMaxArmorModification(v),
        [TagKey.UnitStats_RemainingShield] = (unit, v) => unit.UpdateRemainingShield(v),
        [TagKey.UnitStats_InitRemainingShield] = (unit, v) => unit.UpdateRemainingShield(v),
        [TagKey.UnitStats_MaxShield] = (unit, v) => unit.UpdateMaxShield(v),
        [TagKey.UnitStats_ShieldIsFriendly] = (unit, v) => unit.UpdateShieldIsFriendly(v),
        [TagKey.UnitStats_ShieldCreatedByEffect] = (unit, v) => unit.UpdateShieldCreatedByEffect(v),
        [TagKey.UnitStats_ShieldSourceActiveAbility] = (unit, v) => unit.ShieldSource = (ActiveAbilityType)v,
        [TagKey.UnitStats_ShieldSourceTriggeredAbility] = (unit, v) => unit.ShieldSource = (TriggeredAbilityType)v,
        [TagKey.UnitStats_Range] = (unit, v) => { unit.Range = v; unit.NotifyStatChangeListeners(); },
        [TagKey.UnitStats_Range_Modification] = (unit, v) => { unit.RangeModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_Movement] = (unit, v) => { unit.Movement = v; unit.NotifyStatChangeListeners(); },
        [TagKey.UnitStats_Movement_Modification] = (unit, v) => { unit.MovementModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_Attack] = (unit, v) => { unit.Damage = v; unit.NotifyStatChangeListeners(); },
        [TagKey.UnitStats_Attack_Modification] = (unit, v) => { unit.DamageModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_MaxMembers] = (unit, v) => { unit.InitialMembers = v; unit.NotifyStatChangeListeners(); },
        [TagKey.UnitStats_InitAliveMembers] = (unit, v) => unit.InitAliveMembers(v),
        [TagKey.UnitStats_NumberOfMembers] = (unit, v) => { unit.AliveMembers = v; unit.NotifyStatChangeListeners(); },
        [TagKey.UnitStats_Damage_Type] = (unit, v) => unit.UpdateDamageType(v),
        [TagKey.UnitStats_PoisonedExtraDmg] = (unit, v) => unit.PoisonedExtraDmg = v,
        [TagKey.UnitStats_MarkedExtraDmg] = (unit, v) => unit.MarkedExtraDmg = v,
        [TagKey.UnitStats_BlockChance] = (unit, v) => unit.UpdateBlockChance(v),
        [TagKey.UnitStats_BlockChance_Modification] = (unit, v) => unit.UpdateBlockChanceModification(v),
        [TagKey.UnitStats_BlockChance_Values] = (unit, v) => unit.UpdateBlockValues(),
        [TagKey.UnitStats_BlockDamage_Values] = (unit, v) => unit.UpdateBlockValues(),
        [TagKey.UnitStats_BlockDamage] = (unit, v) => unit.UpdateBlockDamage(v),
        [TagKey.UnitStats_BlockDamage_Modification] = (unit, v) => unit.UpdateBlockDamageModification(v),
        [TagKey.UnitStats_CritChance] = (unit, v) => unit.UpdateCriticalChance(v),
        [TagKey.UnitStats_CritChance_Modification] = (unit, v) => unit.UpdateCriticalChanceModification(v),
        [TagKey.UnitStats_CritDamage] = (unit, v) => { unit.CriticalDamage = v; unit.NotifyStatChangeListeners(); },
        [TagKey.UnitStats_CritDamage_Modification] = (unit, v) => { unit.CriticalDamageModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_ActionsAvailable] = (unit, v) => unit.UpdateActionsAvailable(v),
        [TagKey.UnitStats_TurnFinished] = (unit, v) => unit.UpdateTurnFinished(v),
        [TagKey.UnitStats_AddTrait] = (unit, v) => unit.AddTrait(v),
        [TagKey.UnitStats_RemoveTrait] = (unit, v) => unit.RemoveTrait(v),
        [TagKey.UnitStats_ExtraHits_Modification] = (unit, v) => { unit.ExtraHitsModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_ExtraHitsMelee_Modification] = (unit, v) => { unit.ExtraHitsMeleeModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_ExtraPierceMelee_Modification] = (unit, v) => { unit.ExtraPierceMeleeModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_ExtraPierceRanged_Modification] = (unit, v) => { unit.ExtraPierceRangedModification = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_ExtraRange_Modification] = (unit, v) => { unit.ExtraRange = v; unit.NotifyStatChangeListeners(); unit.UpdateHudEffects(); },
        [TagKey.UnitStats_RemoveTriggeredAbility] = (unit, v) => unit.RemoveTriggeredAbility(v),
        [TagKey.UnitStats_RemoveActiveAbility] = (unit, v) => unit.RemoveActiveAbility(v),
        [TagKey.UnitStats_IsPlayDeathAnimationOnHit] = (unit, v) => unit.PlayDeathAnimationOnHit = v == 1,
        [TagKey.UnitStats_ActiveAbility_Level] = (unit, v) => unit.OverrideAllActiveAbilityLevel(v),
    };

    /// <summary>The tags for contributions of other entities to a stat, each with the tag that names the entity.</summary>
    private static readonly Dictionary<TagKey, (TagKey Entity, Func<AUnitView, OrderedDictionary<EntityId, int>> Modifications)> _modStatConfigs = new()
    {
        [TagKey.UnitStats_Range_Modification_Change] = (TagKey.UnitStats_Range_Modification_Entity, unit => unit.RangeModifications),
        [TagKey.UnitStats_Movement_Modification_Change] = (TagKey.UnitStats_Movement_Modification_Entity, unit => unit.MovementModifications),
        [TagKey.UnitStats_Attack_Modification_Change] = (TagKey.UnitStats_Attack_Modification_Entity, unit => unit.DamageModifications),
        [TagKey.UnitStats_BlockChance_Modification_Change] = (TagKey.UnitStats_BlockChance_Modification_Entity, unit => unit.BlockChanceModifications),
        [TagKey.UnitStats_BlockDamage_Modification_Change] = (TagKey.UnitStats_BlockDamage_Modification_Entity, unit => unit.BlockDamageModifications),
        [TagKey.UnitStats_CritChance_Modification_Change] = (TagKey.UnitStats_CritChance_Modification_Entity, unit => unit.CriticalChanceModifications),
        [TagKey.UnitStats_CritDamage_Modification_Change] = (TagKey.UnitStats_CritDamage_Modification_Entity, unit => unit.CriticalDamageModifications),
        [TagKey.UnitStats_FixedArmor_Modification_Change] = (TagKey.UnitStats_FixedArmor_Modification_Entity, unit => unit.FixedArmorModifications),
        [TagKey.UnitStats_ExtraHits_Modification_Change] = (TagKey.UnitStats_ExtraHits_Modification_Entity, unit => unit.ExtraHitsModifications),
        [TagKey.UnitStats_ExtraHitsMelee_Modification_Change] = (TagKey.UnitStats_ExtraHitsMelee_Modification_Entity, unit => unit.ExtraHitsMeleeModifications),
        [TagKey.UnitStats_ExtraPierceMelee_Modification_Change] = (TagKey.UnitStats_ExtraPierceMelee_Modification_Entity, unit => unit.ExtraPierceMeleeModifications),
        [TagKey.UnitStats_ExtraPierceRanged_Modification_Change] = (TagKey.UnitStats_ExtraPierceRanged_Modification_Entity, unit => unit.ExtraPierceRangedModifications),
        [TagKey.UnitStats_MaxHealth_Modification_Change] = (TagKey.UnitStats_MaxHealth_Modification_Entity, unit => unit.MaxHealthModifications),
        [TagKey.UnitStats_MaxArmor_Modification_Change] = (TagKey.UnitStats_MaxArmor_Modification_Entity, unit => unit.MaxArmorModifications),
        [TagKey.UnitStats_ExtraRange_Modification_Change] = (TagKey.UnitStats_ExtraRange_Modification_Entity, unit => unit.ExtraRangeModifications),
        [TagKey.UnitStats_ExtraMaxDamage_Modification_Change] = (TagKey.UnitStats_ExtraMaxDamage_Modification_Entity, unit => unit.ExtraMaxDamageModifications),
        [TagKey.UnitStats_BlockChance_Values_Change] = (TagKey.UnitStats_BlockChance_Values_Entity, unit => unit.BlockChanceAdditionalValues),
        [TagKey.UnitStats_BlockDamage_Values_Change] = (TagKey.UnitStats_BlockDamage_Values_Entity, unit => unit.BlockDamageAdditionalValues),
    };

    /// <summary>
    /// Unlike a contribution, an override is one value per stat. The key tag carries the value, and
    /// the two companion tags tell which entity set it and whether modifications still apply on
    /// top.
    /// </summary>
    private static readonly Dictionary<TagKey, (TagKey Entity, TagKey IsModifiable, Func<AUnitView, StatOverrideData> Override)> _statOverrideConfigs = new()
    {
        [TagKey.UnitStats_Attack_Override] = (TagKey.UnitStats_Attack_Override_Entity, TagKey.UnitStats_Attack_Override_IsModifiable, unit => unit.DamageOverride),
        [TagKey.UnitStats_Movement_Override] = (TagKey.UnitStats_Movement_Override_Entity, TagKey.UnitStats_Movement_Override_IsModifiable, unit => unit.MovementOverride),
        [TagKey.UnitStats_BlockChance_Override] = (TagKey.UnitStats_BlockChance_Override_Entity, TagKey.UnitStats_BlockChance_Override_IsModifiable, unit => unit.BlockChanceOverride),
    };

    /// <summary>
    /// Kept apart from the stats of the stream: these numbers are written through SetVisualStat,
    /// don't pass through Latest and don't notify listeners.
    /// </summary>
    private readonly Dictionary<VisualUnitStat, int> _visualUnitStats = [];
    private readonly List<IVisualUnitDataChangeListener> _statChangeListeners = [];
    /// <summary>
    /// Each flag decides whether the HUD bar is created with an Init call or only changed with an
    /// Update call.
    /// </summary>
    private bool _wasHealthInitiallySet, _wasArmorInitiallySet, _wasFixedArmorInitiallySet;

    /// <summary>The newest value of each stat with the number of its step. It is needed because visuals can show steps in another order.</summary>
    private readonly Dictionary<(TagKey Stat, int Source), (int Step, int Value)> _latest = [];

    /// <summary>Applies a stat step. Hidden changes are ignored. Only the end of a hidden change is applied, because a total that came in the meantime may include the change.</summary>
    /// <param name="number">The number of the step in the stream; 0 if it comes from elsewhere.</param>
    public void UpdateStats(OrderedDictionary<TagKey, int> tags, int number = 0)
    {
        // One Removed among the values lets the whole step through, including its other tags. A
        // step that is skipped here leaves no trace in _latest either.
        if (tags.ContainsKey(TagKey.UnitStats_Modification_Hidden) && !tags.Values.Contains(Removed)) return;
        MarkAsChanged();
        // Taken before the tags are applied, so that the difference can be shown at the end: 10
        // before and 7 after gives a flyout of -3. A unit that had no health before gets no
        // flyout, nor does a step that only carries the initial health.
        var health = Health;
        foreach (var (key, value) in tags)
        {
            // Events keep their own value because several of them share one key. If trait 5 was
            // added in step 9 and the addition of trait 3 from step 8 is shown later, Latest would
            // return 5 again and trait 3 would be lost.
            if (_statTagsHandler.TryGetValue(key, out var handler)) handler(this, IsEvent(key) ? value : Latest(number, key, 0, value));
            // A contribution is only stored if the step also names its entity. A range change of 2
            // with entity 7 sets RangeModifications[7] to 2, and its history is kept under entity
            // 7, so contributions of different entities don't displace each other.
            if (_modStatConfigs.TryGetValue(key, out var modification) && tags.TryGetValue(modification.Entity, out var entity))
                UpdateModification(modification.Modifications(this), Latest(number, key, entity, value), (EntityId)entity);
            if (_statOverrideConfigs.TryGetValue(key, out var replacement))
            {
                // Companion tags that are missing count as 0: the override is then not modifiable
                // and its entity is the id 0. For an override that ends this makes no difference,
                // as UpdateOverride ignores both.
                UpdateOverride(
                    replacement.Override(this), value, tags.GetValueOrDefault(replacement.IsModifiable) == 1, (EntityId)tags.GetValueOrDefault(replacement.Entity));
            }
        }
        // The shield is created now, because the information about its side comes last. An ability may have created one already.
        if (tags.ContainsKey(TagKey.UnitStats_ShieldIsFriendly) && Shield > 0 && _currentShield == null && Engine.Camera.CanRender) RaiseShield(Engine.EngineObject.Clone(ShieldArt.Get(IsMultiTile, ShieldIsFriendly)));
        // The health was changed as a price or a gift, which no message about damage or healing has shown.
        if (health > 0 && health != Health && tags.ContainsKey(TagKey.UnitStats_RemainingHealth)) ShowHpArmorFlyout(health - Health, 0, 0, false, false, false);
    }

    /// <summary>The value of the tag, or a newer one that the stream has already set. Without the tag the present value stays.</summary>
    private protected int Latest(StepMessage step, TagKey key, int current) => step.Tags.TryGetValue(key, out var value) ? Latest(step.Number, key, 0, value) : current;

    /// <summary>
    /// Records the value and returns it, unless a later step has already set the same stat; then
    /// that later value is returned and the record stays. If step 12 set the health to 30 and step
    /// 9 arrives afterwards with 45, the result is 30. The source is 0 for plain values and totals,
    /// and the entity id for contributions. Removed is recorded like any number, so an older
    /// contribution that is shown late can't bring back one that has ended.
    /// </summary>
    private int Latest(int number, TagKey key, int source, int value)
    {
        // The initial and the current value of health, armour and shield share one record. With
        // separate records, an initial value that is shown late would overwrite a newer current
        // one.
        var stat = (key switch
        {
            TagKey.UnitStats_InitRemainingHealth => TagKey.UnitStats_RemainingHealth,
            TagKey.UnitStats_InitRemainingArmor => TagKey.UnitStats_RemainingArmor,
            TagKey.UnitStats_InitRemainingShield => TagKey.UnitStats_RemainingShield,
            _ => key,
        }, source);
        // Only a strictly greater step wins, so a second value within the same step replaces the
        // first. A call with number 0 therefore has no effect on a stat that a numbered step has
        // already set, but it does replace another value with number 0.
        if (_latest.TryGetValue(stat, out var latest) && latest.Step > number) return latest.Value;
        _latest[stat] = (number, value);
        return value;
    }

    /// <summary>Whether the tag adds or removes something, instead of setting a value.</summary>
    private static bool IsEvent(TagKey key) =>
        key is TagKey.UnitStats_AddTrait or TagKey.UnitStats_RemoveTrait or TagKey.UnitStats_RemoveActiveAbility or TagKey.UnitStats_RemoveTriggeredAbility;

    /// <summary>
    /// Does nothing until the base health is at least 1. A modification that arrives earlier isn't
    /// lost, since MaximumHealth already includes it when the bar is created.
    /// </summary>
    public void UpdateHealthBar(bool maxHealthHasChanged)
    {
        if (InitialHealth < 1) return;
        // The first call creates the bar and ignores the parameter. Later calls touch the HUD only
        // if the maximum has changed.
        if (!_wasHealthInitiallySet) Hud.Value?.InitHealth(MaximumHealth, IsFriend);
        else if (maxHealthHasChanged) Hud.Value?.UpdateMaxHealth(MaximumHealth);
        _wasHealthInitiallySet = true;
    }

    /// <summary>
    /// The armour type reaches the HUD only with the first call, so ArmorType has to be set before
    /// that. Later calls pass on just the new maximum, with its modification included.
    /// </summary>
    public void UpdateArmorBar(bool maxArmorHasChanged)
    {
        if (!_wasArmorInitiallySet) Hud.Value?.InitArmor(MaxArmor + MaxArmorModification, ArmorType);
        else if (maxArmorHasChanged) Hud.Value?.UpdateMaxArmor(MaxArmor + MaxArmorModification);
        _wasArmorInitiallySet = true;
    }

    public void UpdateFixedArmorHud()
    {
        // The scale is asked for on each call, because it depends on the whole battle and not on
        // this unit alone.
        var scale = _visualBattleQuery.GetFixedArmorScaleValue();
        if (_wasFixedArmorInitiallySet) Hud.Value?.UpdateFixedArmor(FixedArmor, FixedArmorModification, scale);
        else Hud.Value?.InitFixedArmor(FixedArmor, scale);
    }

    /// <summary>Updates the bar after the greatest armour in the battle has changed.</summary>
    public void UpdateFixedArmor() => UpdateFixedArmorHud();

    /// <summary>
    /// Sets up the HUD of the unit. Without a HUD only the selection visualization gets its id.
    /// Vehicles pass null where other units pass the pivot point of their head.
    /// </summary>
    public void InitUi(int numMembers)
    {
        PooledView.SelectionVisualization.EntityId = Id;
        if (Hud.Value is not { } hud) return;
        hud.Init(_gameCamera, ObjectTransform, Traits.Contains(UnitTrait.Vehicle) ? null : GetPivotPoint(UnitViewPivotPoint.Head));
        hud.InitNumMembers(numMembers);
        hud.ShowRank(IsShownAsBoss, IsLeader);
        // UpdateHealthBar isn't involved here, so its flag stays unset and a base health that
        // arrives later still creates a bar of its own.
        if (!HasHealthBar) hud.InitHealth(0, IsFriend);
    }

    /// <summary>
    /// A unit can block if its current chance is at least 1 and its current damage is above 0, or
    /// if a single entity supplies both as additional values. A chance of 20 from entity 3 and a
    /// damage of 5 from entity 4 don't combine: for entity 3 the damage defaults to 0. It reads the
    /// stored stats, so callers have to store the new value first.
    /// </summary>
    public void UpdateCanBlock()
    {
        CanBlock = this.GetCurrentStatAmount(StatType.BlockChance) >= 1 && this.GetCurrentStatAmount(StatType.BlockDamage) > 0;
        foreach (var (entity, chance) in BlockChanceAdditionalValues) CanBlock |= chance > 0 && BlockDamageAdditionalValues.GetValueOrDefault(entity) > 0;
    }

    /// <summary>
    /// Replaces the amount for this variable and doesn't add to it: 2 followed by 3 leaves 3.
    /// Listeners aren't called.
    /// </summary>
    public void UpdateActiveAbilityModification(AbilityVarOrConst type, int amount)
    {
        ActiveAbilityVariableModifications[type] = amount;
        MarkAsChanged();
    }

    /// <summary>
    /// Null and listeners that are already registered are ignored, so one call of
    /// UnregisterStatChangeListener is enough to remove a listener.
    /// </summary>
    public void RegisterStatChangeListener(IVisualUnitDataChangeListener listener)
    {
        if (listener != null && !_statChangeListeners.Contains(listener)) _statChangeListeners.Add(listener);
    }

    public void UnregisterStatChangeListener(IVisualUnitDataChangeListener listener) => _statChangeListeners.Remove(listener);

    public void NotifyStatChangeListeners()
    {
        if (_statChangeListeners.Count == 0) return;
        // Goes through a copy, because a listener may register or unregister during its call,
        // which would otherwise break the loop with an exception. A listener that is removed
        // during the round is still called in that round.
        foreach (var listener in _statChangeListeners.ToArray()) listener.OnStatsChanged();
    }

    public void SetVisualStat(VisualUnitStat statType, int amount) => _visualUnitStats[statType] = amount;
    /// <summary>
    /// Gives 0 for a stat that no visual has stored yet.
    /// </summary>
    public int GetVisualStat(VisualUnitStat statType) => _visualUnitStats.GetValueOrDefault(statType);
    public int GetExtraHitsModification(bool isMelee) => ExtraHitsModification + (isMelee ? ExtraHitsMeleeModification : 0);

    /// <summary>
    /// The list that belongs to the total of GetExtraHitsModification. For melee it is a new
    /// dictionary in which hits of the same entity are added: melee {A: 1} and general {A: 2, B: 1}
    /// give {A: 3, B: 1}. Otherwise it is the unit's own dictionary, so callers must not change the
    /// result.
    /// </summary>
    public OrderedDictionary<EntityId, int> GetExtraHitsModifications(bool isMelee)
    {
        if (!isMelee) return ExtraHitsModifications;
        OrderedDictionary<EntityId, int> all = new(ExtraHitsMeleeModifications);
        foreach (var (entity, hits) in ExtraHitsModifications) all[entity] = all.GetValueOrDefault(entity) + hits;
        return all;
    }

    /// <summary>Whether the unit is dead. Objects that units step on have no health from the start and don't count.</summary>
    public virtual bool IsDead() => Health == 0 && !Traits.Contains(UnitTrait.Steppable) && !IsDeathPrevented;
    public abstract bool IsDowned();

    /// <summary>
    /// Health is stored first, so the HUD, the views and the listeners already find the new value
    /// when they are called.
    /// </summary>
    private protected void UpdateRemainingHealth(int health)
    {
        Health = health;
        Hud.Value?.ChangeRemainingHealth(health);
        _views.HandleUnitHealthChanged(Id, health);
        NotifyStatChangeListeners();
    }

    private protected void UpdateRemainingArmor(int armor)
    {
        Hud.Value?.ChangeRemainingArmor(armor);
        Armor = armor;
        NotifyStatChangeListeners();
    }

    /// <summary>
    /// The shield visual follows the value: 0 plays its end, a positive amount updates it and a
    /// negative one does neither. Shield is stored before these calls and before the states are
    /// updated.
    /// </summary>
    private protected void UpdateRemainingShield(int shield)
    {
        Hud.Value?.ChangeRemainingShield(shield);
        Shield = shield;
        if (shield == 0) PlayShieldDeath();
        else if (shield > 0) UpdateShieldView();
        _states.Update(this);
        NotifyStatChangeListeners();
    }

    /// <summary>
    /// Changes only the count and tells the listeners. InitAliveMembers also calls SetAliveMembers.
    /// </summary>
    private protected void UpdateAliveMembers(int members)
    {
        AliveMembers = members;
        NotifyStatChangeListeners();
    }

    /// <summary>
    /// A modification of 0 remains as an entry; only Removed deletes it, and deleting an entity
    /// without an entry has no effect. The total isn't touched, as it comes with its own tag.
    /// </summary>
    private void UpdateModification(OrderedDictionary<EntityId, int> modifications, int modification, EntityId entityId)
    {
        if (modification == Removed) modifications.Remove(entityId);
        else modifications[entityId] = modification;
        UpdateHudEffects();
    }

    /// <summary>
    /// The same method serves damage, movement and block chance, so CanBlock is recalculated for
    /// each of them, after the data has been stored.
    /// </summary>
    private void UpdateOverride(StatOverrideData data, int value, bool isModifiable, EntityId entityId)
    {
        if (value == Removed) (data.Value, data.IsModifiable, data.EntityId) = (null, true, null);
        else (data.Value, data.IsModifiable, data.EntityId) = (value, isModifiable, entityId);
        UpdateCanBlock();
        UpdateHudEffects();
        NotifyStatChangeListeners();
    }

    /// <summary>
    /// As with the other flags of the stream, only 1 means true.
    /// </summary>
    private void UpdateIsBoss(int value)
    {
        IsBoss = value == 1;
        Hud.Value?.ShowRank(IsShownAsBoss, IsLeader);
        UpdateSelectionUiTransform();
    }

    private void UpdateIsDeathPrevented(int value) => IsDeathPrevented = value == 1;

    private void UpdateMaxHealth(int value)
    {
        // Compared before the field is overwritten. If the same maximum is sent again, an existing
        // bar is left alone.
        var hasChanged = InitialHealth != value;
        InitialHealth = value;
        UpdateHealthBar(hasChanged);
        NotifyStatChangeListeners();
    }

    private void UpdateMaxHealthModification(int value)
    {
        MaxHealthModification = value;
        UpdateHealthBar(true);
        NotifyStatChangeListeners();
    }

    private void UpdateMaxArmor(int value)
    {
        MaxArmor = value;
        UpdateArmorBar(true);
        NotifyStatChangeListeners();
    }

    private void UpdateMaxArmorModification(int value)
    {
        MaxArmorModification = value;
        UpdateArmorBar(true);
        NotifyStatChangeListeners();
    }

    private void UpdateFixedArmor(int value)
    {
        FixedArmor = value;
        HasFixedArmor = value + FixedArmorModification > 0;
        UpdateFixedArmorHud();
        // Set after the HUD call, because that call has to find the flag still unset to create the
        // display. Until a base value has arrived, a modification alone also ends in
        // InitFixedArmor.
        _wasFixedArmorInitiallySet = true;
        NotifyStatChangeListeners();
        _views.UpdateFixedArmorScaleValue();
    }

    private void UpdateFixedArmorModification(int value)
    {
        FixedArmorModification = value;
        // Each of the two updates adds its new value to the stored other one, so the result
        // doesn't depend on which comes first. A base of 3 with a modification of -3 gives false.
        HasFixedArmor = value + FixedArmor > 0;
        UpdateFixedArmorHud();
        NotifyStatChangeListeners();
        UpdateHudEffects();
    }

    private void UpdateMaxShield(int value)
    {
        var hasChanged = MaxShield != value;
        MaxShield = value;
        // Without a shield at present, or with a maximum below 1, the display is set up anew. An
        // active shield keeps its display and only gets a new maximum: a shield of 4 whose maximum
        // goes from 4 to 6 ends in UpdateMaxShield(6).
        if (value < 1 || Shield < 1) Hud.Value?.InitShield(value);
        else if (hasChanged) Hud.Value?.UpdateMaxShield(value);
        NotifyStatChangeListeners();
    }

    private void UpdateShieldIsFriendly(int value)
    {
        ShieldIsFriendly = value == 1;
        Hud.Value?.UpdateShieldIsFriendly(ShieldIsFriendly);
        NotifyStatChangeListeners();
    }

    /// <summary>
    /// In a step this tag has to stand before the tags for the source of the shield. They are
    /// applied in order, and a source that was set earlier would be cleared here.
    /// </summary>
    private void UpdateShieldCreatedByEffect(int value)
    {
        // The source of the previous shield is cleared. That of the new one follows, if it is known.
        (ShieldCreatedByEffect, ShieldSource) = ((EntityId)value, null);
        UpdateRemainingShieldTurns();
    }

    private void InitAliveMembers(int value)
    {
        AliveMembers = value;
        SetAliveMembers(value);
        NotifyStatChangeListeners();
    }

    private void UpdateDamageType(int value)
    {
        DamageType = (DamageType)value;
        NotifyStatChangeListeners();
    }

    private void UpdateBlockChance(int value)
    {
        BlockChance = value;
        UpdateCanBlock();
    }

    private void UpdateBlockDamage(int value)
    {
        BlockDamage = value;
        UpdateCanBlock();
        NotifyStatChangeListeners();
    }

    /// <summary>
    /// The value of the tag isn't needed. The amounts for each entity are already stored by
    /// UpdateModification, which doesn't recalculate CanBlock, so this tag has to follow them.
    /// </summary>
    private void UpdateBlockValues() => UpdateCanBlock();

    private void UpdateBlockChanceModification(int value)
    {
        BlockChanceModification = value;
        UpdateCanBlock();
        NotifyStatChangeListeners();
        UpdateHudEffects();
    }

    private void UpdateBlockDamageModification(int value)
    {
        BlockDamageModification = value;
        UpdateCanBlock();
        NotifyStatChangeListeners();
        UpdateHudEffects();
    }

    /// <summary>
    /// A base of 0 is enough if the modification makes up for it: 0 with 15 allows critical damage,
    /// and a later modification of 0 takes it away again.
    /// </summary>
    private void UpdateCriticalChance(int value)
    {
        CriticalChance = value;
        CanDealCriticalDamage = value + CriticalChanceModification > 0;
        NotifyStatChangeListeners();
    }

    private void UpdateCriticalChanceModification(int value)
    {
        CriticalChanceModification = value;
        CanDealCriticalDamage = value + CriticalChance > 0;
        NotifyStatChangeListeners();
        UpdateHudEffects();
    }

    /// <summary>
    /// Runs once for each step that carries the tag, whatever its number, since events bypass
    /// Latest. The flyout for Drunk therefore appears when the step is shown.
    /// </summary>
    private void AddTrait(int trait)
    {
        Traits.Add((UnitTrait)trait);
        if ((UnitTrait)trait == UnitTrait.Drunk) _actions.FlyoutDrunk(Transform.Position);
    }

    private void RemoveTrait(int trait) => Traits.Remove((UnitTrait)trait);
}
