/*
 * Checks that the description of a home screen event fills its numbered placeholders from the
 * trackers and modifiers at the same positions, using a small table of English texts.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class HomeScreenEventTermsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void ADescriptionTellsWhatCountsAndWhatIsDifferent()
    {
        Terms.Start(new()
        {
            Language = "en",
            Texts =
            {
                ["T/Kills"] = "{[POINTS]} for each {[UNIT]}", ["T/Xp"] = "{[MODIFIER]}% more", ["Units/rock_Name"] = "Rock",
                ["HomeScreenEvents/HomeScreenEvent_hunt_Description"] = "{[TRACKER_1]}. {[TRACKER_2_POINTS]}. {[MODIFIER_1]}. {[MODIFIER_2_MODIFIER]}",
            },
        });
        var label = Shape.New<TextLabel>("Text", "", Pieces.Layer("Screen")).SceneObject.Add<Localize>();
        // The first tracker goes through its own text, where "rock" becomes "Rock"; the second
        // gives just its 7 points. The modifier 1550 counts in hundredths of a percent and is
        // shown as 15 without the remaining half, while -3 has no percentage flag and stays as it
        // is.
        KalnLocalization.HomeScreenEvents.Description(
            "hunt", label, [new TrackerConfig_KillUnits { points = 5, unitId = "rock", locaKey = "T/Kills" }, new TrackerConfig_KillUnits { points = 7 }],
            [new ModifierConfig_UnitXp { modifier = 1550, percentageModifier = true, locaKey = "T/Xp" }, new ModifierConfig_UnitXp { modifier = -3 }]);
        _world.Step();
        Assert.Equal("5 for each Rock. 7. 15% more. -3", label.Get<TextLabel>()!.Text);
    }
}
