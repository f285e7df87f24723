using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The state of one hero or machine of war after a battle.</summary>
public sealed class UnitEndResult
{
    public string UnitId = null!;
    public EntityId UnitEntityId;
    public IUnitModel? UnitModel;
    public int MaxHP, RemainingHP;
    /// <summary>Has no level when the unit is none of the player's heroes.</summary>
    public UnitXp XpBefore, XpAfter;
    public int TotalXpGained;
    public bool IsDead;

    public override string ToString() => $"[UnitEndResult UnitId: {UnitId}, UnitEntityId: {UnitEntityId}, TotalXpGained: {TotalXpGained}, IsDead: {IsDead}]";
}
