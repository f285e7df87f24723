/*
 * Asks ObjectivesBattleQuery whether one objective is met by a hand-built battle outcome and
 * compares the answer with the expected one. Rows that depend on who fought share a single fake
 * unit, so its trait, faction, weapons and abilities decide each expected value. Rows that depend
 * on what happened vary only the totals of the outcome. Both go through IsReached, which wraps
 * type and target into an objective.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ObjectivesBattleQueryTests
{
    /// <summary>A flying Aurvane who shoots 2 or 4 times and strikes 6 times. His first ability burns, his second one would hurt by acid, but is still locked.</summary>
    private static readonly IUnitModel _archer = Fake<IUnitModel>.New().On("get_Id", _ => "archer")
        .On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = "Aurvane", Traits = [UnitTrait.Flying] })
        .On(nameof(IUnitModel.GetStats), _ => new UnitStats { Weapons = [Weapon(2, 3), Weapon(4, 2), Weapon(6, null)] })
        .On(nameof(IUnitModel.GetAbilities), _ => new List<KalnMeta.UnitAbility> { new() { IsPrimary = true }, new() { IsLocked = true } })
        .On(nameof(IUnitModel.GetPrimaryAbilityConfig), _ => Ability(DamageProfileType.Flame)).On(nameof(IUnitModel.GetSecondaryAbilityConfig), _ => Ability(DamageProfileType.Acid)).Object;

    /// <summary>
    /// Only weapons with a range count for hits: the highest is 4, so a minimum of 4 holds and 5
    /// fails, while a maximum of 4 holds and 3 fails. Were the weapon with 6 hits counted, 5 would
    /// pass as a minimum. Traits and damage types match whatever their case, factions only exactly.
    /// An empty trait or maximum is not reached.
    /// </summary>
    [Theory]
    [InlineData(BattleObjectiveType.Trait, "flying", true)]
    [InlineData(BattleObjectiveType.Trait, "", false)]
    [InlineData(BattleObjectiveType.NotTrait, "Flying", false)]
    [InlineData(BattleObjectiveType.NotTrait, "unknown", true)]
    [InlineData(BattleObjectiveType.Faction, "Aurvane", true)]
    [InlineData(BattleObjectiveType.Faction, "aurvane", false)]
    [InlineData(BattleObjectiveType.NotFaction, null, true)]
    [InlineData(BattleObjectiveType.DamageType, "Physical", true)]
    [InlineData(BattleObjectiveType.DamageType, "flame", true)]
    [InlineData(BattleObjectiveType.DamageType, "Acid", false)]
    [InlineData(BattleObjectiveType.NotDamageType, "Acid", true)]
    [InlineData(BattleObjectiveType.MinHits, "4", true)]
    [InlineData(BattleObjectiveType.MinHits, "5", false)]
    [InlineData(BattleObjectiveType.MaxHits, "4", true)]
    [InlineData(BattleObjectiveType.MaxHits, "3", false)]
    [InlineData(BattleObjectiveType.MaxHits, "", false)]
    [InlineData(BattleObjectiveType.HasRangedAttack, null, true)]
    [InlineData(BattleObjectiveType.HasNoRangedAttack, null, false)]
    [InlineData(BattleObjectiveType.Class, "Archer", false)]
    [InlineData(BattleObjectiveType.Acing, null, true)]
    public void AllWhoFoughtHaveToMeetIt(BattleObjectiveType type, string? target, bool isReached) => Assert.Equal(isReached, IsReached(type, target, new() { Units = [_archer] }));

    /// <summary>
    /// Each row sets one total to 1 and leaves the rest at 0. Heal and repair have a row each,
    /// because either alone must break the same objective.
    /// </summary>
    [Theory]
    [InlineData(BattleObjectiveType.NoDamageTakenByAnyHero, 1, 0, 0, 0)]
    [InlineData(BattleObjectiveType.UseNoSummons, 0, 1, 0, 0)]
    [InlineData(BattleObjectiveType.DoNoHealOrRepair, 0, 0, 1, 0)]
    [InlineData(BattleObjectiveType.DoNoHealOrRepair, 0, 0, 0, 1)]
    public void WhatHappenedCanBreakIt(BattleObjectiveType type, int damage, int summons, int heal, int repair)
    {
        ObjectivesBattleQuery.ObjectivesBattleOutcome outcome = new() { Units = [], TotalDamage = damage, Summons = summons, TotalHeal = heal, TotalRepair = repair };
        // Comparing a pair checks both directions at once: the outcome with the total of 1 must
        // fail, and one whose totals were left unset must pass.
        Assert.Equal((false, true), (IsReached(type, null, outcome), IsReached(type, null, new() { Units = [_archer] })));
    }

    private static bool IsReached(BattleObjectiveType type, string? target, ObjectivesBattleQuery.ObjectivesBattleOutcome outcome) =>
        ObjectivesBattleQuery.IsBattleObjectiveReached(new() { ObjectiveType = type, ObjectiveTarget = target }, outcome);

    /// <summary>
    /// All weapons deal Physical damage, so Flame can only come from the unlocked ability. A null
    /// range makes a weapon that does not shoot.
    /// </summary>
    private static WeaponProfile Weapon(int hits, int? range) => new() { DamageProfileType = DamageProfileType.Physical, Hits = hits, Range = range };

    /// <summary>
    /// The damage type is stored as text, the name of the enum value, so Flame becomes "Flame" and
    /// the row with "flame" still has to match it.
    /// </summary>
    private static StatefulAbilityConfiguration Ability(DamageProfileType damage) => new(new AbilityState()) { Constants = new() { [AbilityConstantType.damageProfile] = $"{damage}" } };
}
