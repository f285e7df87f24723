/*
 * Checks what a BattleQuery answers about weapons, hits, charges, revival, ammunition and
 * remembered damage predictions. Most tests put pieces on the shared _battle, write component
 * values directly and ask again, so within a test later answers depend on the values set before
 * them. xUnit makes a new instance of the class for each test case, which keeps the cases apart.
 * The last test leaves _battle aside and wires a query by hand around a fake prediction, to
 * measure memory.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class WeaponQueryTests
{
    private readonly Battle _battle = new();
    private BattleQuery Query => _battle.Runner.InternalBattleQuery;

    private static WeaponProfile Weapon(int? range, int hits = 1, DamageProfileType profile = DamageProfileType.Physical) =>
        new() { Range = range, Hits = hits, DamageProfileType = profile };

    /// <summary>The place of the weapon among those of the archer, from 0; -1 for none.</summary>
    private static int IndexOf(Piece archer, NullableRef<WeaponProfile> weapon) =>
        archer.Entity.GetComponent<WeaponsComponent>().Weapons.ToList().IndexOf(weapon.Value!);

    [Fact]
    public void TheWeaponDependsOnTheDistanceAndOnWhoIsNear()
    {
        // By place, the ranges are none, 1, 2, 3, 3 and the hits 1, 3, 2, 1, 1. More hits win
        // among the weapons that reach, so the best weapon changes with the distance.
        var archer = _battle.Add(Battle.You, 4, 4, unit => unit.Weapons = [Weapon(null, 1), Weapon(1, 3), Weapon(2, 2), Weapon(3, 1), Weapon(3, 1)]);
        var near = _battle.Add(Battle.Foe, 4, 5);
        var far = _battle.Add(Battle.Foe, 4, 1);
        var tiles = archer.Entity.GetTiles(_battle.State);

        // Of the two equal weapons of range 3 the last one is found here, while the choice against
        // a target below takes the first.
        Assert.Equal(4, IndexOf(archer, Query.FindRangedWeapon(archer.Entity)));
        Assert.Equal(1, IndexOf(archer, Query.FindMeleeWeapon(archer.Entity)));
        Assert.Equal(1, IndexOf(archer, Query.GetAttackWeaponForDefaultNormalAttack(archer.Entity, tiles, near.Entity)));
        // Only the weapons that reach it are compared; the first of two equal ones is taken.
        Assert.Equal(3, IndexOf(archer, Query.GetAttackWeaponForDefaultNormalAttack(archer.Entity, tiles, far.Entity)));
        // One more tile lets the weapon of range 2 reach the enemy three tiles away, and its 2
        // hits beat 1. With one tile less the farthest reach is 2, so nothing is left to choose.
        archer.Entity.GetComponent<ExtraRangeComponent>().InitialValue = 1;
        Assert.Equal(2, IndexOf(archer, Query.GetAttackWeaponForDefaultNormalAttack(archer.Entity, tiles, far.Entity)));
        archer.Entity.GetComponent<ExtraRangeComponent>().InitialValue = -1;
        Assert.Equal(-1, IndexOf(archer, Query.GetAttackWeaponForDefaultNormalAttack(archer.Entity, tiles, far.Entity)));

        // Without a target the place decides: at 4/4 an enemy is near and the melee weapon is
        // taken, at 0/0 nobody is.
        Assert.Equal(1, IndexOf(archer, Query.GetAttackWeaponForDefaultNormalAttack(archer.Entity, tiles)));
        Assert.Equal(4, IndexOf(archer, Query.GetAttackWeaponForDefaultNormalAttack(archer.Entity, [_battle.Tile(0, 0)])));
        // The extra range is still -1 here, yet the archer's answer is 3, that of his weapons
        // alone. An unknown id gives 0 and no exception.
        Assert.Equal((3, 1, 0), (Query.GetUnitMaxRange(archer.Entity.GetUnitId()), Query.GetUnitMaxRange(near.Entity.GetUnitId()), Query.GetUnitMaxRange("?")));
    }

    [Fact]
    public void HitsComeFromTheWeaponAndTheUnit()
    {
        var (piece, enemy) = (_battle.Add(Battle.You, 4, 4), _battle.Add(Battle.Foe, 4, 5));
        var (unit, target) = (piece.Entity, enemy.Entity);
        unit.GetComponent<ExtraHitsComponent>().InitialValue = 1;
        unit.GetComponent<ExtraHitsMeleeComponent>().InitialValue = 2;
        Assert.Equal((5, 3), (Query.GetDefaultAttackHits(unit, 2, isMelee: true), Query.GetDefaultAttackHits(unit, 2, isMelee: false)));
        // 2 - 9 is below zero even with the melee bonus of 2, and the answer stops at 0.
        unit.GetComponent<ExtraHitsComponent>().InitialValue = -9;
        Assert.Equal(0, Query.GetAttackHits(unit, target, ActiveAbilityType.None, 2));
    }

    [Fact]
    public void AChargeMeetsSomebodyNew()
    {
        var pieces = new[] { _battle.Add(Battle.You, 4, 4), _battle.Add(Battle.Foe, 4, 5), _battle.Add(Battle.Foe, 4, 1) };
        var (rider, near, far) = (pieces[0].Entity, pieces[1].Entity, pieces[2].Entity);
        // 4/2 is beside the far enemy and 4/3 is not. The near one already stands beside the
        // rider, so going to 4/6 meets nobody new.
        Assert.True(Query.WillBeCharging(rider, _battle.Tile(4, 2), far));
        Assert.False(Query.WillBeCharging(rider, _battle.Tile(4, 3), far));
        Assert.False(Query.WillBeCharging(rider, _battle.Tile(4, 6), near));
        Assert.False(Query.IsCharging(rider, near));
        // Being listed as charged is not enough: the far enemy is listed too, but stands three
        // tiles away.
        rider.GetComponent<UnitComponent>().ChargedEntities.AddRange([near.Id, far.Id]);
        Assert.True(Query.IsCharging(rider, near));
        Assert.False(Query.IsCharging(rider, far));
    }

    [Fact]
    public void TheDeadComeBackUnlessSomethingPreventsIt()
    {
        var unit = _battle.Add(Battle.You, 4, 4, unit => (unit.Health, unit.NumberOfMembers) = (10, 3)).Entity;
        // 10 health among 3 members is 3.33 for one, rounded up to 4.
        Assert.Equal(4, Query.GetMaximumReviveHealth(unit));
        Assert.False(Query.CanBeRevived(unit, HealType.Any));
        unit.GetComponent<HealthComponent>().RemainingValue = 0;
        Assert.Equal((true, false), (Query.CanBeRevived(unit, HealType.Any), Query.CanBeResurrected(unit, HealType.Any)));
        Assert.False(Query.CanBeRevived(unit, HealType.Mechanical));
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.PreventRevive);
        Assert.False(Query.CanBeRevived(unit, HealType.Any));
        unit.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.PreventRevive);
        // At 0 health a unit without the Dead flag can be revived, and one with it only
        // resurrected. A heal blocker does not hinder the latter.
        unit.GetComponent<HealthComponent>().HealBlockers.Add((EntityId)1, default);
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        Assert.Equal((false, true), (Query.CanBeRevived(unit, HealType.Any), Query.CanBeResurrected(unit, HealType.Any)));
        Assert.False(Query.CanBeResurrected(unit, HealType.Mechanical));
        unit.GetComponent<HealthComponent>().RemainingValue = 1;
        Assert.False(Query.CanBeResurrected(unit, HealType.Any));
        unit.GetComponent<HealthComponent>().RemainingValue = 0;
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.PermaDeath);
        Assert.False(Query.CanBeResurrected(unit, HealType.Any));
    }

    /// <summary>The last shot may take all that is left.</summary>
    [Theory, InlineData(3, true), InlineData(2, false)]
    public void AMachineFiresWithJustEnoughAmmunition(int ammo, bool isEnough)
    {
        var player = _battle.Player(Battle.You);
        player.GetComponent<PlayerComponent>().Ammo = ammo;
        Assert.Equal(isEnough, Query.HasPlayerEnoughAmmo(player.Id, 3));
    }

    [Fact]
    public void ARememberedPredictionCostsNoMemory()
    {
        var board = new TestBoard();
        var player = board.AddPlayer(TeamId.Team1_Default);
        var (unit, target, tile) = (board.AddUnit(player, board.Tile(0, 0)), board.AddUnit(player, board.Tile(1, 0)), board.Tile(2, 0));
        var prediction = new CachedDamagePrediction(Fake.Of<IDamagePrediction>(out var answers));
        answers["PredictNormalAttack"] = _ => new DamagePredictionResult { CurrentHealth = 7 };
        var query = new BattleQuery(board.State, new());
        query.Initialize(null!, null!, null!, new DamagePredictionQuery(null!, null!, prediction, board.State),
            null!, null!, null!, null!, null!, null!, null!);

        // This call fills the cache and must come before the first reading, or its allocations
        // would be counted.
        Assert.Equal(7, query.GetNormalAttackPrediction(unit, target, tile).CurrentHealth);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) query.GetNormalAttackPrediction(unit, target, tile);
        // The division drops less than 100 stray bytes in total, but one object a call would show
        // as its size.
        Assert.Equal(0, (GC.GetAllocatedBytesForCurrentThread() - before) / 100);
    }
}
