using KalnCore;

namespace KalnBattle;

// Stand-ins, so that everything that names these types compiles. Whoever brings the real type deletes its line here.
public readonly struct UnitPosition
{
    public UnitPosition(IEntity? tile) { }
    public UnitPosition(List<IEntity>? tiles) { }
}
public struct OperationResult { public bool Stop; }
public struct KalnVector;
public struct HitDamage;
public class EffectComponent { public EffectType EffectType; }
public struct BattleEvent;
public class Wave;
