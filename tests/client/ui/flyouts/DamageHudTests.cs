/*
 * Calls DamageHud.ShowDamage once per row of the theory and compares the visible parts with one
 * flat string.
 */
using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public class DamageHudTests
{
    /// <summary>
    /// Amounts are losses, so 5 reads "-5" and -3 reads "+3". A zero is left out, except that a
    /// wounded unit without any loss still gets "Health 0".
    /// </summary>
    [Theory]
    [InlineData(5, 0, 0, false, false, "Health -5")]
    [InlineData(-3, 0, 0, false, false, "Health +3")]
    [InlineData(0, 4, 0, false, false, "Armor -4")]
    [InlineData(0, 0, 0, false, true, "Health 0")]
    [InlineData(2, 0, 7, true, false, "Blocked|Health -2|Shield -7")]
    public void TellsWhatHasChanged(int health, int armor, int shield, bool blocked, bool wounded, string shown)
    {
        using var world = new World(new(1080, 1920));
        var hud = DamageHud.Create(new SceneObject("Canvas", typeof(Canvas)));
        hud.ShowDamage(health, armor, DamageType.Physical, shield, blocked, false, wounded);
        Assert.Equal(shown, Read(hud));
    }

    /// <summary>
    /// Joins the active children in their order. Blocked is a mere word, so its name stands for it.
    /// </summary>
    private static string Read(DamageHud hud) => string.Join('|', hud.Transform.Where(part => part.SceneObject.ActiveSelf).Select(part =>
        part.SceneObject.Name is "Blocked" ? "Blocked" : $"{part.SceneObject.Name} {part.GetInChildren<TextLabel>()[0].Text}"));
}
