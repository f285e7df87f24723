/*
 * Builds entities by composition: Entity attaches the type, and the private With then adds the
 * components that make up the kind. The narrower kinds start from a wider one, so an enhancement
 * is an environment ability plus one component, and a bond is an effect plus one. The caller
 * supplies the id and gets back the finished entity, which is not registered anywhere here. A
 * component left out of a list is absent from the new entity, so code that reads it must match
 * these lists.
 */
namespace KalnBattle;

/// <summary>The components that each kind of entity has, new and empty. Factories and operations fill them in.</summary>
public static class Blueprints
{
    /// <summary>
    /// The EntityComponent goes in first, so the type is already set when a blueprint adds the
    /// rest.
    /// </summary>
    public static IEntity Entity(EntityId id, EntityType type)
    {
        var entity = new Entity(id);
        entity.AddComponent(new EntityComponent { Type = type });
        return entity;
    }

    /// <summary>
    /// Carries the full set of combat stats, including the health, armour, shield and movement that
    /// a machine lacks.
    /// </summary>
    public static IEntity Unit(EntityId id) => Entity(id, EntityType.Unit).With(
        new OwnerComponent(),
        new UnitComponent(),
        new AttackComponent(),
        new DefenseComponent(),
        new MovementComponent(),
        new RangeComponent(),
        new HealthComponent(),
        new ArmorComponent(),
        new ShieldComponent(),
        new CritChanceComponent(),
        new CritDamageComponent(),
        new EvasionChanceComponent(),
        new BlockChanceComponent(),
        new BlockDamageComponent(),
        new EffectsOwnedComponent(),
        new UnitFlagsComponent(),
        new ActiveAbilityComponent(),
        new TriggeredAbilityComponent(),
        new ParentComponent(),
        new ChildComponent(),
        new WeaponsComponent(),
        new FixedArmorComponent(),
        new ExtraHitsComponent(),
        new ExtraPierceMeleeComponent(),
        new ExtraPierceRangedComponent(),
        new NumberOfMembersComponent(),
        new ActiveAbilityModificationsComponent(),
        new ExtraHitsMeleeComponent(),
        new ExtraRangeComponent(),
        new ExtraMaxDamageComponent());

    /// <summary>
    /// Shares ownership, effects, abilities, attack and some extra stats with a unit, but has no
    /// health, defence, movement, weapons or child component. Code that handles both kinds must not
    /// count on those.
    /// </summary>
    public static IEntity Machine(EntityId id) => Entity(id, EntityType.Machine).With(
        new OwnerComponent(),
        new MachineComponent(),
        new EffectsOwnedComponent(),
        new UnitFlagsComponent(),
        new ActiveAbilityComponent(),
        new TriggeredAbilityComponent(),
        new ParentComponent(),
        new CritChanceComponent(),
        new CritDamageComponent(),
        new ExtraHitsComponent(),
        new ExtraMaxDamageComponent(),
        new ExtraPierceRangedComponent(),
        new AttackComponent());

    public static IEntity UnitFoot(EntityId id) => Entity(id, EntityType.UnitFoot).With(new UnitFootComponent());

    /// <summary>
    /// Has the same effect, triggered ability and owner components as a unit, next to those for its
    /// place and content.
    /// </summary>
    public static IEntity Tile(EntityId id) => Entity(id, EntityType.Tile).With(
        new TileComponent(),
        new PositionComponent(),
        new ConnectivityComponent(),
        new TileContentComponent(),
        new TileMovementComponent(),
        new EffectsOwnedComponent(),
        new TriggeredAbilityComponent(),
        new OwnerComponent());

    public static IEntity MachineOfWarPlatform(EntityId id) => Entity(id, EntityType.MachinePlatform).With(new MachinePlatformComponent());

    public static IEntity Match(EntityId id) => Entity(id, EntityType.Match).With(
        new MatchComponent(), new BoardComponent(), new ActivePlayersComponent(), new TurnComponent());

    public static IEntity EnvironmentAbility(EntityId id) => Entity(id, EntityType.EnvironmentAbility).With(
        new OwnerComponent(), new TriggeredAbilityComponent());

    /// <summary>
    /// Keeps EntityType.EnvironmentAbility, so only the EnhancementComponent tells it from a plain
    /// one.
    /// </summary>
    public static IEntity EnhancementEnvironmentAbility(EntityId id) => EnvironmentAbility(id).With(new EnhancementComponent());

    public static IEntity Player(EntityId id) => Entity(id, EntityType.Player).With(new PlayerComponent(), new DraftingComponent());

    public static IEntity Effect(EntityId id) => Entity(id, EntityType.Effect).With(new EffectComponent());
    /// <summary>
    /// This and the blueprints below keep EntityType.Effect; the added component, not the type,
    /// shows which sort of effect it is.
    /// </summary>
    public static IEntity BondEffect(EntityId id) => Effect(id).With(new BondComponent());
    public static IEntity StatModifierEffect(EntityId id) => Effect(id).With(new StatModifierComponent());
    public static IEntity StatOverrideEffect(EntityId id) => Effect(id).With(new StatOverrideComponent());
    public static IEntity MultiValueStatEntryEffect(EntityId id) => Effect(id).With(new MultiValueStatEntryComponent());
    public static IEntity AbilityStatModifierEffect(EntityId id) => Effect(id).With(new AbilityStatModifierComponent());

    /// <summary>
    /// Returns the entity it was given, not a copy, which lets calls be chained as in
    /// Effect(id).With(...). Components are added in the order of the arguments.
    /// </summary>
    private static IEntity With(this IEntity entity, params ReadOnlySpan<BaseComponent> components)
    {
        foreach (var component in components) entity.AddComponent(component);
        return entity;
    }
}
