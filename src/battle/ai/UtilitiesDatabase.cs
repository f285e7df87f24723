/*
 * Hands out the utilities that score choices of the computer player, each built for one pair of
 * utility type and weight collection and then kept as long as this object. A request enters
 * through GetUtility, and on a cache miss BuildUtility either sums other utilities or creates one
 * from a table and gives it services and weights. Sums fetch their parts through GetUtility again,
 * so a part is shared between sums of the same collection. The constructor prepares the weights,
 * and Init has to supply the playbooks before the first request.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>The utilities of one battle, which are created on first use, and their weights.</summary>
public sealed class UtilitiesDatabase : IUtilitiesDatabase
{
    /// <summary>The utilities that are sums of others, with their parts.</summary>
    private static readonly Dictionary<UtilityType, UtilityType[]> _composedUtilityLookup = new()
    {
        [UtilityType.Tile] =
        [
            UtilityType.Elevation, UtilityType.TemporaryTile, UtilityType.TileEffects, UtilityType.UnitEffectsAdjacent, UtilityType.UnitEffectsSurrounding,
            UtilityType.UnitEffectsRanged, UtilityType.RangedAdjacentEnemy, UtilityType.SteppableUnit, UtilityType.CapturePoint,
            UtilityType.TriggeredAbilities, UtilityType.UnitSpecificBehaviours, UtilityType.AdjacentToadstool, UtilityType.TreeAncientHeal,
            UtilityType.PsychicFortress, UtilityType.BodjitForceField, UtilityType.DefenderOfTheCommonWeal, UtilityType.SaviorProtocols,
            UtilityType.TilePendingBlockableSummon, UtilityType.PowerUp, UtilityType.PraxillaImperatives_AttractMechanicals,
            UtilityType.Phantasm_AvoidFriendlyPhantasm, UtilityType.EchoesFromTheVoid_FriendliesAvoidGhost, UtilityType.Contaminated, UtilityType.MoltenForm,
            UtilityType.BioMinefield_MoveTowardsTarget, UtilityType.MasterOfTheTutelaries_MoveTowardsTarget,
            UtilityType.DecoysAndMisdirection_AttractToDecoys, UtilityType.KeepApart,
        ],
        [UtilityType.Damage] =
        [
            UtilityType.OnlyImperviousUnitIfCanBeDamaged, UtilityType.DamageDealt, UtilityType.KillUnit, UtilityType.SpareFriends, UtilityType.DislikeObjects,
            UtilityType.DislikeEnvironmentUnits, UtilityType.OverkillUnit, UtilityType.EnemyOnTerritoryTile, UtilityType.TriggeredAbilities,
            UtilityType.UnitSpecificBehaviours, UtilityType.OptimizedGait_AdjacentFriends,
        ],
        [UtilityType.Repair] = [UtilityType.RepairedAmount, UtilityType.TriggeredAbilities],
        [UtilityType.Spawn] = [UtilityType.Tile, UtilityType.SingleAdjacency],
        [UtilityType.MovementSuggestion] = [UtilityType.Tile, UtilityType.TileDistance],
        [UtilityType.UnitMovement] = [UtilityType.Tile, UtilityType.MinDistanceToClosestEnemy],
        [UtilityType.UnitMovementFromTemporary] = [UtilityType.UnitMovement, UtilityType.MaxDistanceToUnitTile],
    };

    /// <summary>
    /// Holds factories and not finished objects, because the table is static while each utility is
    /// initialised with the services of one battle and the weights of one collection. A new simple
    /// utility needs an entry here. To count in a sum such as Tile or Damage, it must also be
    /// listed among the parts in _composedUtilityLookup.
    /// </summary>
    private static readonly Dictionary<UtilityType, Func<IUtility>> _utilitiesBuilder = new()
    {
        [UtilityType.SingleAdjacency] = () => new SingleAdjacencyUtility(),
        [UtilityType.TriggeredAbilities] = () => new TriggeredAbilitiesUtility(),
        [UtilityType.UnitSpecificBehaviours] = () => new UnitSpecificBehavioursUtility(),
        [UtilityType.Elevation] = () => new ElevationUtility(),
        [UtilityType.TileEffects] = () => new TileEffectsUtility(),
        [UtilityType.UnitEffectsAdjacent] = () => new UnitEffectsAdjacentUtility(),
        [UtilityType.UnitEffectsSurrounding] = () => new UnitEffectsSurroundingUtility(),
        [UtilityType.UnitEffectsRanged] = () => new UnitEffectsRangedUtility(),
        [UtilityType.TemporaryTile] = () => new TemporaryTileUtility(),
        [UtilityType.TilePendingBlockableSummon] = () => new TilePendingBlockableSummonUtility(),
        [UtilityType.RangedAdjacentEnemy] = () => new RangedAdjacentEnemyUtility(),
        [UtilityType.MinDistanceToClosestEnemy] = () => new MinDistanceToClosestEnemyUtility(),
        [UtilityType.MaxDistanceToUnitTile] = () => new MaxDistanceToUnitTileUtility(),
        [UtilityType.MaxDistanceToEnemies] = () => new MaxDistanceToEnemiesUtility(),
        [UtilityType.SteppableUnit] = () => new SteppableUnitUtility(),
        [UtilityType.PsychicFortress] = () => new PsychicFortressUtility(),
        [UtilityType.BodjitForceField] = () => new BodjitForceFieldUtility(),
        [UtilityType.DefenderOfTheCommonWeal] = () => new DefenderOfTheCommonWealUtility(),
        [UtilityType.SaviorProtocols] = () => new SaviorProtocolsUtility(),
        [UtilityType.MoltenForm] = () => new MoltenForm_TilesUtility(),
        [UtilityType.CapturePoint] = () => new CapturePointTileUtility(),
        [UtilityType.AdjacentToadstool] = () => new AdjacentToadstoolUtility(),
        [UtilityType.TreeAncientHeal] = () => new AdjacentTreeAncientHealUtility(),
        [UtilityType.Contaminated] = () => new ContaminatedUtility(),
        [UtilityType.PowerUp] = () => new PowerUpTileUtility(),
        [UtilityType.TileDistance] = () => new TileDistanceUtility(),
        [UtilityType.DamageDealt] = () => new DamageUtility(),
        [UtilityType.KillUnit] = () => new KillUnitUtility(),
        [UtilityType.SpareFriends] = () => new SpareFriendsUtility(),
        [UtilityType.OverkillUnit] = () => new OverkillUnitUtility(),
        [UtilityType.DislikeObjects] = () => new DislikeObjectsUtility(),
        [UtilityType.DislikeEnvironmentUnits] = () => new DislikeEnvironmentUnitsUtility(),
        [UtilityType.OnlyImperviousUnitIfCanBeDamaged] = () => new UnitCanBeDamagedUtility(),
        [UtilityType.EnemyOnTerritoryTile] = () => new EnemyOnTerritoryUtility(),
        [UtilityType.Heal] = () => new HealUtility(),
        [UtilityType.AddedTileEffects] = () => new AddedEffectUtility(),
        [UtilityType.RepairedAmount] = () => new RepairedAmountUtility(),
        [UtilityType.AdjacentQuickSlash] = () => new AdjacentQuickSlashUtility(),
        [UtilityType.RoyalGuard_AvoidAdjacentEnemies] = () => new RoyalGuard_AvoidAdjacentEnemiesUtility(),
        [UtilityType.SwornProtector_AvoidAdjacentEnemies] = () => new SwornProtector_AvoidAdjacentEnemiesUtility(),
        [UtilityType.DevoutPush_AdjacentRangedEnemies] = () => new DevoutPush_AdjacentRangedEnemies(),
        [UtilityType.RammingSpeed_MostAdjacentEnemies] = () => new RammingSpeed_MostAdjacentEnemies(),
        [UtilityType.TanglithNet_FirstAttack] = () => new TanglithNet_FirstAttack(),
        [UtilityType.RK36SniperDroneSquad_ClosestToParent] = () => new RK36SniperDroneSquad_SpawnTileUtility(),
        [UtilityType.EarlyWarningOverride_SpawnSummon] = () => new EarlyWarningOverride_SpawnSummmonUtility(),
        [UtilityType.PraxillaImperatives_AttractMechanicals] = () => new AttractMechanicalsUtility(),
        [UtilityType.EchoesFromTheVoid_FriendliesAvoidGhost] = () => new EchoesFromTheVoid_FriendliesAvoidGhostUtility(),
        [UtilityType.OptimizedGait_AdjacentFriends] = () => new OptimizedGait_AdjacentFriendsUtility(),
        [UtilityType.Phantasm_AvoidFriendlyPhantasm] = () => new Phantasm_AvoidFriendlyPhantasmUtility(),
        [UtilityType.BioMinefield_MoveTowardsTarget] = () => new BioMinefield_MoveTowardsTargetUtility(),
        [UtilityType.MasterOfTheTutelaries_MoveTowardsTarget] = () => new MasterOfTheTutelaries_MoveTowardsTargetUtility(),
        [UtilityType.HypersensoryAbilities_BonusForFirstAttack] = () => new HypersensoryAbilities_BonusForFirstAttackUtility(),
        [UtilityType.DecoysAndMisdirection_AttractToDecoys] = () => new AttractToDecoysUtility(),
        [UtilityType.PreferNonBoss] = () => new PreferNonBossUtility(),
        [UtilityType.PreferFreshlySpawned] = () => new PreferFreshlySpawnedUtility(),
        [UtilityType.MinPossibleNormalAttackTarget] = () => new MinPossibleNormalAttackTargetUtility(),
        [UtilityType.UnitWithShortestPathToEnemy] = () => new ShortestPathToEnemyUtility(),
        [UtilityType.Remaining] = () => new RemainingUtility(),
        [UtilityType.PreferAbilities] = () => new PreferAbilitiesUtility(),
        [UtilityType.PreferSummons] = () => new PreferSummonsAndObjectsUtility(),
        [UtilityType.LastAbilities] = () => new LastAbilitiesUtility(),
        [UtilityType.UnitOrder] = () => new UnitOrderUtility(),
        [UtilityType.Random] = () => new RandomUtility(),
        [UtilityType.KeepApart] = () => new KeepApartUtility(),
        [UtilityType.NoMovementToTileWithAdjacentEnemies] = () => new NoMovementToTileWithAdjacentEnemiesUtility(),
    };

    /// <summary>
    /// The weights after the constructor has combined each collection with the default one.
    /// Collections that are absent from the configuration have no entry here, and GetUtilityConfig
    /// handles that case.
    /// </summary>
    private readonly UtilitiesConfiguration _utilitiesConfig = [];
    /// <summary>
    /// The cache of built utilities, both sums and their parts. The collection belongs to the key
    /// because a utility receives its weights once, when it is built: KillUnit requested for two
    /// collections gives two objects.
    /// </summary>
    private readonly Dictionary<(UtilityType, UtilityConfigCollectionType), IUtility> _loadedUtilities = [];
    /// <summary>
    /// Passed to each simple utility at the moment it is built. Init replaces this value with a
    /// copy that has the playbooks, and a utility that was built earlier would keep the value
    /// without them.
    /// </summary>
    private JudgeServices _services;

    /// <summary>
    /// Combines the weights up front, so that a later lookup in a configured collection finds the
    /// default entries in it as well. No utility is built here, which leaves time for Init to add
    /// the playbooks.
    /// </summary>
    public UtilitiesDatabase(JudgeServices services, UtilitiesConfiguration utilitiesConfig)
    {
        // Utilities get this database through their services and can request other utilities from
        // it. The with expression makes a copy, so the caller's own value does not change.
        _services = services with { UtilitiesDatabase = this };
        // Without a default collection this is empty, and the other collections then hold just
        // their own weights.
        var defaults = utilitiesConfig.GetValueOrDefault(UtilityConfigCollectionType.Default) ?? [];
        foreach (var (type, weights) in utilitiesConfig)
        {
            // A fresh collection for each type. Adding to the shared defaults instead would carry
            // the weights of one collection over into the next.
            var merged = new UtilitiesConfigCollection();
            // For the default type, defaults and weights are the same object, so adding both would
            // put the same entries in twice. For other types the defaults go in before the
            // collection's own weights.
            if (type != UtilityConfigCollectionType.Default) merged.Add(defaults);
            merged.Add(weights);
            _utilitiesConfig.Add(type, merged);
        }
    }

    /// <summary>Sets the playbooks, which need this database themselves. Call it before the first utility is requested.</summary>
    public void Init(PlaybookDatabase playbookDatabase) => _services = _services with { PlaybookDatabase = playbookDatabase };

    /// <exception cref="ArgumentException">The type has only weights.</exception>
    public IUtility GetUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType)
    {
        var key = (utilityType, utilityConfigType);
        // The utility is stored after it has been built completely. While a sum is being built,
        // nested calls store its parts first: a first request for UnitMovement stores the parts of
        // Tile, then Tile, then MinDistanceToClosestEnemy, and UnitMovement last. If building
        // throws, nothing is stored for this key and the next request tries again.
        if (!_loadedUtilities.TryGetValue(key, out var utility)) _loadedUtilities.Add(key, utility = BuildUtility(utilityType, utilityConfigType));
        return utility;
    }

    /// <summary>
    /// Looks for a sum first and for a factory second, so a type that had both would be built as a
    /// sum.
    /// </summary>
    private IUtility BuildUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType)
    {
        // Parts may be sums themselves: UnitMovementFromTemporary leads to UnitMovement, which
        // leads to Tile. The lookup must not contain a cycle, because a type enters the cache only
        // after its parts are built, and the recursion would not end. All parts use the requested
        // collection. The sum itself gets no weights here.
        if (_composedUtilityLookup.TryGetValue(utilityType, out var members))
            return new ComposedUtility([.. members.Select(member => GetUtility(member, utilityConfigType))]);
        // A sum also ends here when one of its parts has neither parts nor a factory, and the
        // message then names that part.
        if (!_utilitiesBuilder.TryGetValue(utilityType, out var build))
            throw new ArgumentException($"UtilitiesDatabase has no builder for utilityType {utilityType}");
        // This calls the local function below, which hides the public Init that sets the
        // playbooks.
        return Init(build());

        IUtility Init(IUtility utility)
        {
            // A part of a sum gets the weights under its own type, not under that of the sum. For
            // Damage, the part KillUnit reads the entry KillUnit.
            utility.Init(_services, GetUtilityConfig(utilityType, utilityConfigType));
            return utility;
        }
    }

    /// <summary>The weights of a utility in the collection. The default collection is used when there are none, and empty weights when that has none either.</summary>
    public UtilityConfig GetUtilityConfig(UtilityType utilityType, UtilityConfigCollectionType utilityCollectionType)
    {
        // Finds nothing if the collection is not configured or if it has no entry for this
        // utility, even after the merge with the defaults.
        if (_utilitiesConfig.GetValueOrDefault(utilityCollectionType)?.GetValueOrDefault(utilityType) is { } weights) return weights;
        // The second call asks for the default collection, so the recursion is one step deep at
        // most. For a collection that is not configured, the first call finds nothing, and the
        // second returns the default weights or an empty set.
        return utilityCollectionType == UtilityConfigCollectionType.Default ? [] : GetUtilityConfig(utilityType, UtilityConfigCollectionType.Default);
    }
}
