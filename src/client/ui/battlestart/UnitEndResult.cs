using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>One hero or machine, as the battle left it.</summary>
public sealed class UnitEndResult
{
    public string UnitId = null!;
    public EntityId UnitEntityId;
    public IUnitModel? UnitModel;
    public int MaxHP, RemainingHP;
    /// <summary>Without a level where the unit is no hero of the player's.</summary>
    public UnitXp XpBefore, XpAfter;
    public int TotalXpGained;
    public bool IsDead;

    public override string ToString() => $"[UnitEndResult UnitId: {UnitId}, UnitEntityId: {UnitEntityId}, TotalXpGained: {TotalXpGained}, IsDead: {IsDead}]";
}
