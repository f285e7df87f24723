/*
 * Checks that units which stand for different things can be told apart by their look. Each test
 * first hands unit configurations to UnitArt.Know and then reads the looks by id, so Know has to
 * come before Look. The campaign is split at FirstSchool: the battles before it are searched for
 * enemies who resemble each other, those from there on for anyone who resembles the teacher.
 */
using Art;
using KalnBattle;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public class WhoIsWhoTests
{
    /// <summary>
    /// The number of a battle, counted from one: 1 to 91 belong to the test of enemies, 92 and
    /// later to that of the schools.
    /// </summary>
    private const int FirstSchool = 92;

    [Fact]
    public void NoTwoKindsOfAPeopleLookAlike()
    {
        var content = new ContentBattleSource().Content;
        var (units, known) = (ContentBattles.CreateUnitProgression(content, new UnitProgressionData()), content.Config.units);
        // Units with a visualId borrow their look on purpose, so only those without one are
        // compared.
        string[] own = [.. known.lineup.Where(unit => unit.Value.visualId == null).Select(unit => unit.Key), .. known.npc.Where(unit => unit.Value.visualId == null).Select(unit => unit.Key)];
        UnitArt.Know(own.Select(id => BattleConfigBuilder.GetUnitConfiguration(units.GetUnitOfAnyKind(id))));
        // The id and the shots are blanked before comparing, so a difference in these alone does
        // not count.
        Assert.Empty(own.GroupBy(id => UnitArt.Look(id) with { UnitId = "", Shots = 0 }).Where(alike => alike.Count() > 1).Select(alike => string.Join(" = ", alike)));
    }

    /// <summary>From above, in a small window, nobody reads more than a stance and what somebody holds.</summary>
    [Fact]
    public void EnemiesOfOnePeopleDifferInMoreThanTheirCrests()
    {
        ContentBattles battles = new(new ContentBattleSource().Content);
        List<string> alike = [];
        for (var number = 1; number < FirstSchool; number++)
        {
            // Ids are compared without their level, so one kind at two levels counts as one.
            var placed = battles.Campaign[number - 1].units.SelectMany(ids => ids).Select(UnitNamingConventions.GetUnitIdWithoutLevel).ToHashSet();
            var enemies = battles.CreateCampaignBattle(number, ["sarmaAlmoric"]).Units.DistinctBy(unit => UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id)).ToArray();
            UnitArt.Know(enemies);
            // Units that the campaign's own list does not name, such as the player's hero, are
            // left out. The faction is part of the key, so enemies of different peoples may share
            // trade, plan and weapon. The test of the look is always true and only gives it a
            // name.
            alike.AddRange(enemies.Where(unit => placed.Contains(UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id)))
                .GroupBy(unit => UnitArt.Look(unit.Id) is var look ? (unit.Faction, look.Trade, look.Plan, look.Weapon, look.IsBoss) : default)
                // Umbren's brother is meant to be taken for him.
                .Where(same => same.Count(unit => !unit.Id.StartsWith("kelvaBossBrother", StringComparison.Ordinal)) > 1).Select(same => $"{number}: {string.Join(" = ", same.Select(unit => unit.Id))}"));
        }
        Assert.Empty(alike);
    }

    /// <summary>Menus know all units, each at some level; a recorded battle knows only its own.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoBorrowsALookHasItAndALeaderKeepsTheCrown(bool areModelsThere)
    {
        UnitConfiguration[] models = [new() { Id = "vuoYsmere", Faction = "Vuo" }, new() { Id = "vessiNpc3Shellback:50", Faction = "Vessikors", Movement = 2 }];
        // The borrowers are known in both cases, their models just in one; the expected looks are
        // the same.
        UnitArt.Know([.. areModelsThere ? models : [], new() { Id = "vuoBossYsmere:9", VisualId = "vuoYsmere", Faction = "Vuo" }, new() { Id = "vuoNpcHalf:9", VisualId = "vuoYsmere", Faction = "Vuo" },
            new() { Id = "vessiNpc3ShellbackV:9", VisualId = "vessiNpc3Shellback", Faction = "Vessikors", Movement = 2 }]);
        // Asked at level 3 although level 9 was made known: the look must not hang on the level.
        var (leader, half) = (UnitArt.Look("vuoBossYsmere:3"), UnitArt.Look("vuoNpcHalf:3"));
        // Both borrow from the same model, yet only the leader is a boss, and the model does not
        // become one.
        Assert.Equal((true, false, false), (leader.IsBoss, half.IsBoss, UnitArt.Look("vuoYsmere").IsBoss));
        Assert.Equal((Weapon.Lantern, Weapon.Lantern, Oddity.Shell), (leader.Weapon, half.Weapon, UnitArt.Look("vessiNpc3ShellbackV:3").Oddity));
    }

    /// <summary>Its name and hint are about those who stand there more than once.</summary>
    [Fact]
    public void WhatASchoolTeachesIsSeenInTheHandsOfItsTeachers()
    {
        ContentBattles battles = new(new ContentBattleSource().Content);
        List<string> alike = [];
        for (var number = FirstSchool; number <= battles.Campaign.Count; number++)
        {
            // Counts how often each kind stands on the board: a unit placed three times gives 3,
            // and more than one marks a teacher.
            var kinds = battles.Campaign[number - 1].units.SelectMany(ids => ids).GroupBy(UnitNamingConventions.GetUnitIdWithoutLevel).ToDictionary(kind => kind.Key, kind => kind.Count());
            var enemies = battles.CreateCampaignBattle(number, ["sarmaAlmoric"]).Units.DistinctBy(unit => UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id)).ToArray();
            UnitArt.Know(enemies);
            var looks = enemies.Where(unit => kinds.ContainsKey(UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id)))
                .Select(unit => (Id: UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id), Look: UnitArt.Look(unit.Id))).ToList();
            // Find gives an empty tuple with a null Id when no kind stands there twice, and the
            // battle is then skipped. Otherwise the first such kind is the teacher, and another
            // kind is reported only if both plan and weapon match; sharing one of them is allowed.
            if (looks.Find(unit => kinds[unit.Id] > 1) is { Id: not null } teacher)
                alike.AddRange(looks.Where(unit => unit.Id != teacher.Id && (unit.Look.Plan, unit.Look.Weapon) == (teacher.Look.Plan, teacher.Look.Weapon)).Select(unit => $"{number}: {teacher.Id} = {unit.Id}"));
        }
        Assert.Empty(alike);
    }
}
