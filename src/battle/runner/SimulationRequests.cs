/*
 * Describes queries to the battle as plain data, so that a replay can store them and make them
 * again. ReplayRecorder adds each request to the latest step, the converter restores its class
 * from the Name in the JSON, and ReplayRunner passes it to SimulationRequestRunner after the
 * step's message was applied. The runner looks up the entities behind the ids and calls the
 * matching method of the battle query. A new kind of request therefore needs a class, an entry in
 * the converter's table and a case in Apply.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>
/// A recorded query that was made between two messages, with ids as arguments. A repeated battle makes the query again, because it may need a simulation, which can influence the battle.
/// </summary>
public abstract class BaseSimulationRequestMessage
{
    /// <summary>The name of the class, which is the type of the request in JSON.</summary>
    [JsonProperty] public string Name => GetType().Name;
}

public sealed class GetZoneOfTerrorSimulationRequestMessage : BaseSimulationRequestMessage
{
    public EntityId ActorId;
}

/// <summary>
/// Unlike the request for an actor, this one hands its id to the query as it is, which selects the
/// overload for players.
/// </summary>
public sealed class GetZoneOfTerrorPlayerSimulationRequestMessage : BaseSimulationRequestMessage
{
    public EntityId PlayerId;
}

public sealed class GetMachineZoneOfTerrorRequestMessage : BaseSimulationRequestMessage
{
    public EntityId MachineId;
}

public sealed class GetMainInvalidTargetReasonForAllMovementTilesRequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    /// <summary>
    /// Holds the id of a unit or of a tile. Both are looked up in the same way, so the request does
    /// not say which it is.
    /// </summary>
    public EntityId TargetUnitOrTileId;
    public ActiveAbilityType ActiveAbilityType;
}

public sealed class GetInvalidTargetReasonRequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public EntityId AttackerTileId;
    public EntityId TargetUnitOrTileId;
    public ActiveAbilityType ActiveAbilityType;
}

/// <summary>
/// The counterpart of GetInvalidTargetReasonRequestMessage for an attacker with a list of tiles.
/// The number in such names separates the overloads of one query method.
/// </summary>
public sealed class GetInvalidTargetReason2RequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public List<EntityId> AttackerTileIds = [];
    public EntityId TargetUnitOrTileId;
    public ActiveAbilityType ActiveAbilityType;
}

public sealed class GetInvalidCasterReasonRequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public EntityId AttackerTileId;
    public ActiveAbilityType ActiveAbilityType;
}

public sealed class HasValidTargetsRequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public List<EntityId> AttackerTileIds = [];
    public ActiveAbilityType ActiveAbilityType;
}

public sealed class GetValidTargetsRequestMessage : BaseSimulationRequestMessage
{
    public EntityId UnitId;
    public List<EntityId> From = [];
    public ActiveAbilityType AbilityType;
}

/// <summary>
/// Takes a single tile, where GetValidTargetsRequestMessage takes a list that becomes a
/// UnitPosition.
/// </summary>
public sealed class GetValidTargets2RequestMessage : BaseSimulationRequestMessage
{
    public EntityId UnitId;
    public EntityId From;
    public ActiveAbilityType AbilityType;
}

public sealed class GetAllValidTargetsFromAllPossibleMovementTilesRequestMessage : BaseSimulationRequestMessage
{
    public EntityId UnitId;
    public ActiveAbilityType AbilityType;
    public bool IgnoreMovementFlag;
}

public sealed class CanAttackAnyUnitFromAnyTileWithAnyAbilityRequestMessage : BaseSimulationRequestMessage
{
    public EntityId UnitId;
}

/// <summary>
/// The three prediction requests stand for overloads of GetAllPredictions with three, four and five
/// arguments: this one has a tile, the second a target and a suggested tile, and the third a
/// selected tile in addition.
/// </summary>
public sealed class GetAllPredictionsRequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public EntityId SelectedAttackerTile;
    public ActiveAbilityType AbilityType;
}

public sealed class GetAllPredictions2RequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public EntityId SuggestedAttackerTileId;
    public ActiveAbilityType AbilityType;
    public EntityId TargetId;
}

public sealed class GetAllPredictions3RequestMessage : BaseSimulationRequestMessage
{
    public EntityId AttackerId;
    public EntityId TargetId;
    public EntityId SuggestedAttackerTileId;
    public EntityId SelectedAttackerTileId;
    public ActiveAbilityType AbilityType;
}

public sealed class GetNormalAttackPredictionRequestMessage : BaseSimulationRequestMessage
{
    public EntityId CasterId;
    public EntityId TargetId;
    public EntityId CasterTileId;
}

public sealed class SimulationRequestMessageConverter : ATypeToClassJsonConverter<BaseSimulationRequestMessage>
{
    /// <summary>
    /// The keys are the class names, which is also what the Name property writes. Renaming a class
    /// therefore cuts the link to requests in stored replays, and a class that is missing here can
    /// be written but is not found by its name when read.
    /// </summary>
    private static readonly Dictionary<string, Type> _types = new Type[]
    {
        typeof(GetZoneOfTerrorSimulationRequestMessage), typeof(GetZoneOfTerrorPlayerSimulationRequestMessage),
        typeof(GetMachineZoneOfTerrorRequestMessage), typeof(GetMainInvalidTargetReasonForAllMovementTilesRequestMessage),
        typeof(GetInvalidTargetReasonRequestMessage), typeof(GetInvalidTargetReason2RequestMessage),
        typeof(GetInvalidCasterReasonRequestMessage), typeof(HasValidTargetsRequestMessage), typeof(GetValidTargetsRequestMessage),
        typeof(GetValidTargets2RequestMessage), typeof(GetAllValidTargetsFromAllPossibleMovementTilesRequestMessage),
        typeof(CanAttackAnyUnitFromAnyTileWithAnyAbilityRequestMessage), typeof(GetAllPredictionsRequestMessage),
        typeof(GetAllPredictions2RequestMessage), typeof(GetAllPredictions3RequestMessage), typeof(GetNormalAttackPredictionRequestMessage),
    }.ToDictionary(type => type.Name);

    protected override string TypeFieldName => "Name";
    protected override IReadOnlyDictionary<string, Type> Types => _types;
    protected override Type DefaultType => typeof(GetZoneOfTerrorSimulationRequestMessage);
}

/// <summary>Makes recorded queries again and ignores the answers.</summary>
public class SimulationRequestRunner(IBattleQuery query, IMatchState state)
{
    /// <summary>
    /// Repeats one query. A request with a missing entity is skipped silently, while null or a
    /// class without a case throws, which ReplayRunner treats as a damaged recording. The request
    /// classes are sealed and unrelated to each other, so the order of the cases does not matter.
    /// </summary>
    public void Apply(BaseSimulationRequestMessage? request)
    {
        // Requests during the computer's turn are stored with an earlier message, so they may concern entities that do not exist yet.
        if (request != null && !AreAllThere(request)) return;
        switch (request)
        {
            case CanAttackAnyUnitFromAnyTileWithAnyAbilityRequestMessage r:
                query.CanAttackAnyUnitFromAnyTileWithAnyAbility(Entity(r.UnitId));
                break;
            case GetAllPredictions2RequestMessage r:
                // The target comes before the tile, unlike in the fields of the request. Both are
                // passed as IEntity, so the compiler would not notice if they were swapped.
                query.GetAllPredictions(Entity(r.AttackerId), Entity(r.TargetId), Entity(r.SuggestedAttackerTileId), r.AbilityType);
                break;
            case GetAllPredictions3RequestMessage r:
                query.GetAllPredictions(
                    Entity(r.AttackerId), Entity(r.TargetId), Entity(r.SuggestedAttackerTileId), Entity(r.SelectedAttackerTileId), r.AbilityType);
                break;
            case GetAllPredictionsRequestMessage r:
                query.GetAllPredictions(Entity(r.AttackerId), Entity(r.SelectedAttackerTile), r.AbilityType);
                break;
            case GetAllValidTargetsFromAllPossibleMovementTilesRequestMessage r:
                query.GetAllValidTargetsFromAllPossibleMovementTiles(Entity(r.UnitId), r.AbilityType, r.IgnoreMovementFlag);
                break;
            case GetInvalidCasterReasonRequestMessage r:
                query.GetInvalidCasterReason(Entity(r.AttackerId), Entity(r.AttackerTileId), r.ActiveAbilityType);
                break;
            case GetInvalidTargetReason2RequestMessage r:
                query.GetInvalidTargetReason(Entity(r.AttackerId), Entities(r.AttackerTileIds), Entity(r.TargetUnitOrTileId), r.ActiveAbilityType);
                break;
            case GetInvalidTargetReasonRequestMessage r:
                query.GetInvalidTargetReason(Entity(r.AttackerId), Entity(r.AttackerTileId), Entity(r.TargetUnitOrTileId), r.ActiveAbilityType);
                break;
            case GetMachineZoneOfTerrorRequestMessage r:
                query.GetMachineZoneOfTerror(Entity(r.MachineId));
                break;
            case GetMainInvalidTargetReasonForAllMovementTilesRequestMessage r:
                query.GetMainInvalidTargetReasonForAllMovementTiles(Entity(r.AttackerId), Entity(r.TargetUnitOrTileId), r.ActiveAbilityType);
                break;
            case GetNormalAttackPredictionRequestMessage r:
                query.GetNormalAttackPrediction(Entity(r.CasterId), Entity(r.TargetId), Entity(r.CasterTileId));
                break;
            case GetValidTargetsRequestMessage r:
                // The list of tiles is wrapped in a UnitPosition, which is what this overload
                // takes; the next case passes a single entity.
                query.GetValidTargets(Entity(r.UnitId), new UnitPosition(Entities(r.From)), r.AbilityType);
                break;
            case GetValidTargets2RequestMessage r:
                query.GetValidTargets(Entity(r.UnitId), Entity(r.From), r.AbilityType);
                break;
            case GetZoneOfTerrorPlayerSimulationRequestMessage r:
                // Passes the id itself. Wrapping it in Entity would call the overload that is
                // meant for actors.
                query.GetZoneOfTerror(r.PlayerId);
                break;
            case GetZoneOfTerrorSimulationRequestMessage r:
                query.GetZoneOfTerror(Entity(r.ActorId));
                break;
            case HasValidTargetsRequestMessage r:
                query.HasValidTargets(Entity(r.AttackerId), new UnitPosition(Entities(r.AttackerTileIds)), r.ActiveAbilityType);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(request), request, "No such question");
        }
    }

    /// <summary>
    /// Looks at the public fields by reflection, so a new request is checked without more code as
    /// long as its ids are fields and not properties. NO_ENTITY is accepted as a single id, but
    /// gets no exception in a list, and an empty list passes. With tiles 7 and 9 of which only 7
    /// exists, the result is false and Apply drops the request. Fields of other types, such as the
    /// ability type, always pass.
    /// </summary>
    private bool AreAllThere(BaseSimulationRequestMessage request) => Array.TrueForAll(request.GetType().GetFields(), field => field.GetValue(request) switch
    {
        EntityId id => id == EntityId.NO_ENTITY || state.Get(id) != null,
        List<EntityId> ids => ids.TrueForAll(id => state.Get(id) != null),
        _ => true,
    });

    /// <summary>
    /// Relies on AreAllThere having run first. NO_ENTITY is the one id that gets here without
    /// having been looked up.
    /// </summary>
    private IEntity Entity(EntityId id) => state.Get(id)!;

    /// <summary>
    /// Keeps the order and any duplicates of the ids, so the query gets the tiles as they were
    /// recorded.
    /// </summary>
    private List<IEntity> Entities(List<EntityId> ids) => ids.ConvertAll(Entity);
}
