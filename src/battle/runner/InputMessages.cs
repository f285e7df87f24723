/*
 * Defines the commands that change a battle, as plain data objects that Json.NET can write and
 * read. The sender fills in a message and passes it on, for example to KalnRunner.Apply; the code
 * that handles it calls Accept, and the message hands itself to the visitor, whose Visit overload
 * for that class does the work. The messages check nothing themselves, so wrong ids or empty
 * fields show up only in the handler. Containers add the origin of a message by holding it as an
 * inner message. EmoteMessage stays outside this path, because it has no Accept.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>The position of a tile on the board.</summary>
public readonly record struct Position(int Column, int Row)
{
    /// <summary>
    /// Replaces the longer text that a record struct generates, so that lists of tiles stay
    /// readable in logs: column 3, row 5 gives "3/5".
    /// </summary>
    public override string ToString() => $"{Column}/{Row}";
}

/// <summary>A message without effect, which replaces unreadable ones.</summary>
public sealed class EmptyMessage : IInputMessage
{
    /// <summary>
    /// Kept out of the JSON, unlike the Name of InputMessage, which is written.
    /// </summary>
    [JsonIgnore] public string Name => nameof(EmptyMessage);

    /// <summary>
    /// Calls no Visit overload, so no handler runs, whatever visitor is passed.
    /// </summary>
    public void Accept(IInputMessageVisitor visitor) { }
}

/// <summary>
/// Subclasses that declare a constructor with parameters also declare an empty one, because C# then
/// no longer supplies it. Json.NET creates the object through the empty constructor and fills the
/// public fields afterwards.
/// </summary>
public abstract class InputMessage : IInputMessage
{
    /// <summary>
    /// Takes the runtime type, so an EndTurnMessage reports "EndTurnMessage" without code of its
    /// own. The name goes into the JSON, so renaming a class changes what is written. There is no
    /// setter, so reading JSON can't alter it.
    /// </summary>
    [JsonProperty] public string Name => GetType().Name;

    /// <summary>
    /// Left to the subclasses, although their bodies look the same: Visit(this) is bound at compile
    /// time to the static type of this, which in the base would be InputMessage. A new message
    /// class therefore needs its own override and a fitting Visit overload in the visitor
    /// interface.
    /// </summary>
    public abstract void Accept(IInputMessageVisitor visitor);
}

public sealed class AddUnitMessage : InputMessage
{
    /// <summary>
    /// A string id, since the unit has no EntityId before the message is applied. It is null if the
    /// empty constructor ran and nothing set it.
    /// </summary>
    public string? UnitId;
    public PlayerId PlayerId;
    /// <summary>
    /// A list, so that a unit can cover several tiles; the constructor with column and row fills in
    /// just one.
    /// </summary>
    public List<Position>? UnitFeetPositions;
    public SpawnSource SpawnSource;
    public EntityId ParentId;
    public bool IsBoss;
    public List<StatModifier>? OverrideStats;
    public bool ExecuteInPhase;

    /// <summary>
    /// Needed for reading JSON: the other constructor takes a column and a row, which match no
    /// field of this class.
    /// </summary>
    public AddUnitMessage() { }

    /// <summary>
    /// A shortcut for a unit on a single tile: column 2, row 4 gives a list with the one position
    /// 2/4. The remaining fields keep their defaults (no boss, no overridden stats) unless an
    /// object initializer sets them.
    /// </summary>
    public AddUnitMessage(string unitId, PlayerId playerId, int column, int row) =>
        (UnitId, PlayerId, UnitFeetPositions) = (unitId, playerId, [new(column, row)]);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);

    /// <summary>
    /// The positions need the helper, because a List prints just its type name. ParentId,
    /// OverrideStats and ExecuteInPhase are not printed, so messages that differ only there look
    /// alike in a log.
    /// </summary>
    public override string ToString() =>
        $"AddUnitMessage(UnitId: {UnitId}, PlayerId: {PlayerId}, UnitFeetPositions: {UnitFeetPositions.ToStringIncludingContent()}, IsBoss: {IsBoss}, SpawnSource: {SpawnSource})";
}

/// <summary>
/// Carries no position, in contrast to AddUnitMessage, so the message itself does not say where the
/// machine goes.
/// </summary>
public sealed class AddMachineMessage : InputMessage
{
    public string? UnitId;
    public PlayerId PlayerId;

    public AddMachineMessage() { }

    public AddMachineMessage(string unitId, PlayerId playerId) => (UnitId, PlayerId) = (unitId, playerId);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"{Name}(UnitId: {UnitId}, PlayerId: {PlayerId}";
}

public sealed class DestroyMachineMessage : InputMessage
{
    /// <summary>
    /// The EntityId of a machine already in the battle, not the string id that AddMachineMessage
    /// uses to create one.
    /// </summary>
    public EntityId MachineId;

    public DestroyMachineMessage() { }

    public DestroyMachineMessage(EntityId machineId) => MachineId = machineId;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"DestroyMachineMessage(MachineId: {MachineId})";
}

/// <summary>
/// Has no constructor of its own, so senders set UnitId with an object initializer; if they forget
/// it, the default EntityId is sent without an error.
/// </summary>
public sealed class RemoveUnitMessage : InputMessage
{
    public EntityId UnitId;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"RemoveUnitMessage(UnitId: {UnitId})";
}

public sealed class MoveUnitMessage : InputMessage
{
    public EntityId UnitId;
    public List<Position>? UnitFeetPositions;
    public bool SkipFlags;

    public MoveUnitMessage() { }

    /// <summary>
    /// Stores the given list itself, not a copy. If the caller changes the list later, the message
    /// and its To change as well.
    /// </summary>
    public MoveUnitMessage(EntityId unitId, List<Position> unitFeetPositions, bool skipFlags) =>
        (UnitId, UnitFeetPositions, SkipFlags) = (unitId, unitFeetPositions, skipFlags);

    /// <summary>
    /// The pattern matches only a list with at least one element, so a null or empty list gives
    /// null instead of an exception. The positions 3/5 and 4/5 give 3/5. Json.NET writes this
    /// property by default but can't set it when reading; UnitFeetPositions remains the source.
    /// </summary>
    public Position? To => UnitFeetPositions is [var first, ..] ? first : null;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"MoveUnitMessage(UnitId: {UnitId}, To: {To}, SkipFlags: {SkipFlags})";
}

/// <summary>
/// Has nearly the same shape as MoveUnitMessage, but is a separate class, so that the visitor gets
/// it through another overload and can tell a cheat from a regular move.
/// </summary>
public sealed class CheatMoveUnitMessage : InputMessage
{
    public EntityId UnitId;
    public List<Position>? UnitFeetPositions;
    public bool Fly;

    public CheatMoveUnitMessage() { }

    public CheatMoveUnitMessage(EntityId unitId, List<Position> unitFeetPositions, bool fly) =>
        (UnitId, UnitFeetPositions, Fly) = (unitId, unitFeetPositions, fly);

    /// <summary>
    /// Follows the same rule as in MoveUnitMessage: the first position stands for the whole list,
    /// and null means that there is none. Further positions do not appear in the log text.
    /// </summary>
    public Position? To => UnitFeetPositions is [var first, ..] ? first : null;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"CheatMoveUnitMessage(UnitId: {UnitId}, To: {To}, Fly: {Fly})";
}

public sealed class CheatTransformUnitRarityMessage : InputMessage
{
    public EntityId UnitId;
    /// <summary>
    /// The rarity after the change; the log text shows it as "To". The previous rarity is not part
    /// of the message.
    /// </summary>
    public Rarity Rarity;

    public CheatTransformUnitRarityMessage() { }

    public CheatTransformUnitRarityMessage(EntityId unitId, Rarity rarity) => (UnitId, Rarity) = (unitId, rarity);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"CheatTransformUnitRarityMessage(UnitId: {UnitId}, To: {Rarity}";
}

public sealed class KillUnitMessage : InputMessage
{
    public EntityId UnitId;
    /// <summary>
    /// Sent along with the kill as plain data. It stays 0 if the sender does not set it, and no
    /// range is checked here.
    /// </summary>
    public int Damage;

    public KillUnitMessage() { }

    public KillUnitMessage(EntityId unitId, int damage) => (UnitId, Damage) = (unitId, damage);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"KillUnitMessage(UnitId: {UnitId}), Damage: {Damage}";
}

public sealed class ResurrectUnitMessage : InputMessage
{
    /// <summary>
    /// Nullable, so that "no ability given" differs from the enum's zero value. HealType below has
    /// no such state and falls back to its zero value when unset.
    /// </summary>
    public AbilityType? AbilityType;
    public HealType HealType;
    public EntityId UnitId;
    public EntityId TileId;
    public int Health;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    /// <summary>
    /// Leaves out AbilityType and HealType, so the log does not show what kind of healing caused
    /// the resurrection.
    /// </summary>
    public override string ToString() => $"ResurrectUnitMessage(UnitId: {UnitId} TileId: {TileId} Health: {Health})";
}

public sealed class ModifyStatMessage : InputMessage
{
    public EntityId UnitId;
    public StatType StatType;
    /// <summary>
    /// A signed number without a check, so negative amounts and zero pass through to the handler
    /// unchanged.
    /// </summary>
    public int Amount;

    public ModifyStatMessage() { }

    public ModifyStatMessage(EntityId unitId, StatType statType, int amount) => (UnitId, StatType, Amount) = (unitId, statType, amount);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"ModifyStatMessage(UnitId: {UnitId}, StatType: {StatType}, Amount: {Amount})";
}

/// <summary>
/// Needs no data, because the type alone is the command. KalnRunner.StartMatch sends it only while
/// the battle has not started.
/// </summary>
public sealed class StartBattleMessage : InputMessage
{
    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => "StartBattleMessage()";
}

public sealed class PickUnitMessage : InputMessage
{
    /// <summary>
    /// A number instead of a unit id, so it has a meaning only together with the draft it refers
    /// to. An unset field can't be told from a deliberate choice of 0.
    /// </summary>
    public int UnitDraftIndex;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"PickUnitMessage(UnitDraftIndex: {UnitDraftIndex})";
}

public sealed class RerollDraftOptionMessage : InputMessage
{
    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => "RerollPickOptionMessage()";
}

/// <summary>
/// Names one unit, whereas EndTurnMessage carries no id at all, so that message does not say whose
/// turn ends.
/// </summary>
public sealed class FinishUnitTurnMessage : InputMessage
{
    public EntityId UnitId;

    public FinishUnitTurnMessage() { }

    public FinishUnitTurnMessage(EntityId unitId) => UnitId = unitId;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"FinishUnitTurnMessage(UnitId: {UnitId})";
}

public sealed class EndTurnMessage : InputMessage
{
    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => "EndTurnMessage()";
}

public sealed class StartTurnMessage : InputMessage
{
    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => "StartTurnMessage()";
}

public sealed class SurrenderMessage : InputMessage
{
    /// <summary>
    /// Has the type EntityId despite its name, unlike the PlayerId fields of AddUnitMessage or
    /// SetAmmoMessage.
    /// </summary>
    public EntityId PlayerId;

    public SurrenderMessage() { }

    /// <param name="playerId">The id of the player's entity.</param>
    public SurrenderMessage(EntityId playerId) => PlayerId = playerId;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"SurrenderMessage(PlayerId: {PlayerId})";
}

public sealed class ActiveAbilityMessage : InputMessage
{
    public EntityId CasterId;
    public EntityId TargetId;
    public ActiveAbilityType ActiveAbilityType;
    public bool SkipFlags;
    /// <summary>
    /// No constructor sets this field, so the initializer decides: a message from either
    /// constructor, or from JSON without this entry, keeps Error. Senders that want another policy
    /// must set it explicitly.
    /// </summary>
    public InvalidTargetPolicy InvalidTargetPolicy = InvalidTargetPolicy.Error;

    public ActiveAbilityMessage() { }

    /// <summary>
    /// The first two parameters have the same type, so the compiler does not notice if caster and
    /// target are swapped.
    /// </summary>
    public ActiveAbilityMessage(EntityId casterId, EntityId targetId, ActiveAbilityType activeAbilityType, bool skipFlags) =>
        (CasterId, TargetId, ActiveAbilityType, SkipFlags) = (casterId, targetId, activeAbilityType, skipFlags);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"ActiveAbilityMessage(CasterId: {CasterId}, TargetId: {TargetId}, Ability: {ActiveAbilityType})";
}

/// <summary>
/// Does not override ToString, so logs show just the full type name, also inside a container:
/// AiContainerMessage(KalnBattle.AbilityDamageMessage).
/// </summary>
public sealed class AbilityDamageMessage : InputMessage
{
    public EntityId CasterId;
    public EntityId TargetId;
    public int Damage;
    /// <summary>
    /// A converter on the field takes precedence over those of the serializer, so the JSON form of
    /// this enum does not depend on the settings in use. Null means that no profile is given.
    /// </summary>
    [JsonConverter(typeof(EnumIntJsonConverter<DamageProfileType>))] public DamageProfileType? DamageProfile;
    public int Hits;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

/// <summary>
/// Has neither a hit count nor a damage profile, in contrast to AbilityDamageMessage; the amount is
/// a single number.
/// </summary>
public sealed class DirectDamageMessage : InputMessage
{
    public EntityId CasterId;
    public EntityId TargetId;
    public int Damage;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

/// <summary>
/// Describes an attack on a machine by hits and a chance of destruction, without an amount of
/// damage.
/// </summary>
public sealed class MachineDamageMessage : InputMessage
{
    public EntityId CasterId;
    public EntityId TargetId;
    public int Hits;
    public int DestroyChance;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

public sealed class FleeMessage : InputMessage
{
    public EntityId ActorId;
    /// <summary>
    /// Json.NET uses the member name as the JSON name by default, so changing the case here also
    /// changes the written JSON.
    /// </summary>
    public EntityId attackingUnitId;
    /// <summary>
    /// Null if the flight has no defending unit; the attacking unit is not optional.
    /// </summary>
    public EntityId? defendingUnitId;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

public sealed class AddTileEffectMessage : InputMessage
{
    public EntityId TargetId;
    /// <summary>
    /// The kind of effect, since the effect has no EntityId yet. RemoveTileEffectMessage, by
    /// contrast, names the existing effect by its EntityId.
    /// </summary>
    public EffectType EffectType;
    public int Turns;

    public AddTileEffectMessage() { }

    public AddTileEffectMessage(EntityId targetId, EffectType effectType, int turns) =>
        (TargetId, EffectType, Turns) = (targetId, effectType, turns);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"AddTileEffectMessage(TargetId: {TargetId}, EffectType: {EffectType}, Turns: {Turns})";
}

public sealed class RemoveTileEffectMessage : InputMessage
{
    public EntityId TargetId;
    public EntityId EffectId;

    public RemoveTileEffectMessage() { }

    /// <summary>
    /// Both ids have the same type, so their order matters: first the target that carries the
    /// effect, then the effect itself.
    /// </summary>
    public RemoveTileEffectMessage(EntityId targetId, EntityId effectId) => (TargetId, EffectId) = (targetId, effectId);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"RemoveTileEffectMessage(TargetId: {TargetId}, EffectId: {EffectId})";
}

public sealed class ResetActiveAbilityMessage : InputMessage
{
    public EntityId UnitId;

    public ResetActiveAbilityMessage() { }

    public ResetActiveAbilityMessage(EntityId unitId) => UnitId = unitId;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"ResetActiveAbilityMessage(UnitId: {UnitId})";
}

public sealed class AddUnitBonusMessage : InputMessage
{
    public EntityId UnitId;
    public UnitBonus Bonus;

    public AddUnitBonusMessage() { }

    public AddUnitBonusMessage(EntityId unitId, UnitBonus bonus) => (UnitId, Bonus) = (unitId, bonus);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"{Name}(UnitId: {UnitId}, UnitBonus: {Bonus})";
}

public sealed class SetAmmoMessage : InputMessage
{
    /// <summary>
    /// Ammo is addressed to a player, not to a unit, so no EntityId is involved.
    /// </summary>
    public PlayerId PlayerId;
    public int Ammo;

    public SetAmmoMessage() { }

    public SetAmmoMessage(PlayerId playerId, int ammo) => (PlayerId, Ammo) = (playerId, ammo);

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"{Name}(PlayerId: {PlayerId}, Ammo: {Ammo})";
}

/// <summary>
/// Holds the same data as SetAmmoMessage, but reaches the visitor through its own overload, so the
/// two can have different effects.
/// </summary>
public sealed class CheatReinforcementMessage : InputMessage
{
    public PlayerId PlayerId;
    public int Ammo;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => $"{Name}(PlayerId: {PlayerId}, Ammo: {Ammo})";
}

public sealed class SkipToNextWaveMessage : InputMessage
{
    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
    public override string ToString() => "SkipToNextWaveMessage()";
}

/// <summary>Base of messages that wrap another one to show its origin. They have the same effect as the message inside.</summary>
public abstract class ContainerMessage : InputMessage
{
    /// <summary>
    /// Null after the empty constructor until something sets it. Json.NET can't create an instance
    /// of an interface on its own, so reading a container needs a converter or type names in the
    /// JSON.
    /// </summary>
    public IInputMessage? Message;

    /// <summary>
    /// Prints the inner message through its own ToString: an EndTurnMessage inside an
    /// AiContainerMessage gives "AiContainerMessage(EndTurnMessage())". A null message leaves the
    /// parentheses empty.
    /// </summary>
    public override string ToString() => $"{Name}({Message})";
}

/// <summary>Wraps a starting action of the configuration.</summary>
public sealed class StartingActionContainerMessage : ContainerMessage
{
    public StartingActionContainerMessage() { }

    public StartingActionContainerMessage(IInputMessage message) => Message = message;

    /// <summary>
    /// Passes the container and not the message inside, so the visitor learns the origin first and
    /// must go on to Message itself. The other containers do the same.
    /// </summary>
    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

/// <summary>Wraps a move of a remote player in a live match.</summary>
public sealed class ExternalPlayerMessage : ContainerMessage
{
    public ExternalPlayerMessage() { }

    public ExternalPlayerMessage(IInputMessage message) => Message = message;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

/// <summary>Wraps a move of the computer player.</summary>
public sealed class AiContainerMessage : ContainerMessage
{
    public AiContainerMessage() { }

    public AiContainerMessage(IInputMessage message) => Message = message;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

/// <summary>Wraps a command of a test scene.</summary>
public sealed class TestContainerMessage : ContainerMessage
{
    public TestContainerMessage() { }

    public TestContainerMessage(IInputMessage message) => Message = message;

    public override void Accept(IInputMessageVisitor visitor) => visitor.Visit(this);
}

/// <summary>A message between the players that does not affect the battle.</summary>
public interface IInteractionMessage;

/// <summary>
/// Does not implement IInputMessage, so the compiler keeps it out of KalnRunner.Apply and the
/// containers.
/// </summary>
public sealed class EmoteMessage : IInteractionMessage
{
    public int PlayerIndex;
    public int EmoteIndex;
}
