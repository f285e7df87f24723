/*
 * Puts the abilities of the content's enemies on the info bar of a running battle, in English and
 * each language folder, and checks that the text is filled in and fits. Enemies come six at a
 * time, each group in a world of its own. What was already shown is remembered across the groups,
 * and faults are gathered to the end so that one run reports them all.
 */
using Engine;
using Kaln.Tests;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public sealed class PanelTests
{
    /// <summary>Numbers are filled in while a battle runs, and some abilities then have more to tell.</summary>
    [Fact, Trait("Category", "Slow"), Trait("Seconds", "25")]
    public void WhatEnemiesCanDoFitsIntoTheBarWithAllItsNumbers()
    {
        ContentBattleSource source = new(1);
        string[] names = [ContentTexts.English, .. Directory.GetDirectories(Path.Combine(Folders.Content, "languages")).Select(folder => Path.GetFileName(folder))];
        var languages = names.Select(name => ContentTexts.Read(Folders.Content, name)).ToList();
        HashSet<string> seen = [];
        List<string> faults = [];
        foreach (var enemies in new KalnMeta.ContentBattles(source.Content).Fighters.Where(source.Content.Config.units.npc.ContainsKey).Chunk(6))
        {
            using var world = GameWorld.Open();
            ContentTexts.Start(Folders.Content);
            var view = BattleScene.Open(source.Create(3, ["umbraHalvard"], [.. enemies.Select(id => id + ":20")], KalnBattle.PlayerType.Human), 5, 1, autoPlay: false);
            // Sixty steps of a thirtieth make two seconds of game time before the bar is looked
            // up.
            for (var frame = 0; frame < 60; frame++) world.Step(1 / 30f);
            var bar = SceneObject.FindAll<KalnInfoBarHud>().Single();
            foreach (var language in languages)
            {
                Terms.Start(language);
                foreach (var unit in view.GameViews.GetAllUnitViews().Where(unit => !unit.IsFriend).ToList())
                {
                    // The check against seen stands last, so only abilities of the right kind are
                    // recorded. Its key joins language and ability: one shared by several units is
                    // shown once per language.
                    foreach (var ability in unit.Abilities.Where(ability => (ability.IsTriggeredAbility || ability.IsActiveAbilityAndNotRegularAttack) && seen.Add(language.Language + ability.Id)))
                    {
                        bar.QueueShow(ability, unit);
                        world.Step(0.001f);
                        // A label is at fault when it is blank, still holds a bracket of a
                        // placeholder, or is drawn more than one unit beyond its room: in a height
                        // of 40, 41 passes and 42 does not.
                        faults.AddRange(bar.AbilityInfoBar.GetInChildren<TextLabel>()
                            .Where(label => label.Text.Trim() == "" || label.Text.AsSpan().ContainsAny("{}[]") || label.DrawnSize is var drawn && label.RectTransform.Rect is var room
                                && (drawn.Y > room.Height + 1 || drawn.X > room.Width + 1)).Select(label => $"{ability.Id}: {label.Text}"));
                    }
                }
            }
        }
        Assert.Empty(faults);
        // Without this, a filter that let no ability through would pass with an empty list of
        // faults.
        Assert.InRange(seen.Count, 100, int.MaxValue);
    }
}
