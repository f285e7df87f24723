/*
 * Holds the pictures of the shipped content to one demand: things a player must tell apart may not
 * look the same. Gear is compared by its prepared mesh, abilities by their sign within one hero,
 * and profile decorations only need to have a look at all. The first two tests collect groups of
 * lookalikes and expect none, so a failure lists the ids that clash.
 */
using System.Text.Json;
using Art;
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public sealed class LookTests
{
    /// <summary>Whatever its colour: a hero can have any two of them.</summary>
    [Fact]
    public void EveryUpgradeAndPieceOfEquipmentHasAPictureOfItsOwn()
    {
        string[] ids = [.. Ids("upgrades"), .. Ids("items")];
        Assert.NotEmpty(ids);
        // The shape of an empty name joins the list, so an id without gear, or one that falls back
        // to that same shape, clashes with "nothing known" and fails.
        var shapes = ids.Select(id => (Id: id, Shape: ShapeOf(ThingArt.GearOf(id) ?? ""))).Append((Id: "nothing known", Shape: ShapeOf("")));
        Assert.Empty(shapes.GroupBy(it => it.Shape).Where(alike => alike.Count() > 1).Select(alike => string.Join(" = ", alike.Select(it => it.Id))));

        static IEnumerable<string> Ids(string kind)
        {
            // The names are copied out before the document is disposed, because its elements
            // cannot be read afterwards.
            using var file = JsonDocument.Parse(File.ReadAllText(Path.Combine(Folders.Content, "game", kind + ".json")), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
            return [.. file.RootElement.GetProperty(kind).EnumerateObject().Select(entry => entry.Name)];
        }

        static string ShapeOf(string thing)
        {
            var mesh = ThingArt.Prepare(thing, Color.White).Result;
            return string.Join(' ', mesh.Vertices.Zip(mesh.Colors));
        }
    }

    [Fact]
    public void AHerosAbilitiesAreToldApartByTheirSigns()
    {
        var heroes = GameContent.Load(Folders.Content).Config.units.lineup.Values;
        // Grouping happens inside each hero, so two heroes may share a sign. Distinct keeps an
        // ability listed as both active and passive from clashing with itself.
        Assert.Empty(heroes.SelectMany(hero => (hero.activeAbilities ?? []).Concat(hero.passiveAbilities ?? []).Distinct().GroupBy(IconArt.SignOf).Where(same => same.Count() > 1).Select(same => string.Join(" = ", same))));
    }

    /// <summary>Nobody can choose one that has no picture.</summary>
    [Fact]
    public void EachDecorationOfAProfileHasALook() =>
        Assert.All(new LocalPlayer(GameContent.Load(Folders.Content), null).Progression.playerProgression.GetPlayerProfileAssetConfigs(), it => Assert.True(ProfileLooks.Has(it), it.id));
}
