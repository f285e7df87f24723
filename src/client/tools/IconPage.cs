/*
 * Shows captioned pictures in a grid that adapts to the screen. PicturePage.Open does all the
 * layout, and the derived pages supply names paired with functions that make the sprites. Only the
 * functions for the current sheet are called, so a long list does not draw every picture at once.
 * The lists are built anew whenever Pictures is read, which Open does once.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The base of pages with pictures in rows, each above its name.</summary>
internal abstract class PicturePage : GalleryPage
{
    /// <summary>
    /// The name serves as the caption, and Make is called only when its entry is on the open sheet.
    /// </summary>
    protected abstract IReadOnlyList<(string Name, Func<Sprite?> Make)> Pictures { get; }
    protected virtual int Columns => 6;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        // Columns is meant for a body 1032 wide, which is an upright screen of 1080 less its
        // margins. A body of 1872 turns 6 columns into 10, as 10.88 is cut off.
        var columns = Math.Max(1, (int)(Columns * sheet.Size.X / 1032));
        var wide = sheet.Size.X / columns;
        var high = wide + 34;
        // A row is added if at least 0.85 of it fits, and the row height is then set to fill the
        // body exactly. With 6 columns and a body of 1032 by 1634, rows of 206 give 7.93, so 8
        // rows of 204.25 are used.
        var rows = Math.Max(1, (int)(sheet.Size.Y / high + 0.15f));
        high = sheet.Size.Y / rows;
        var i = 0;
        // Take also sets the sheet's Count, from which the gallery knows how many sheets the page
        // has.
        foreach (var (name, make) in sheet.Take(Pictures, rows * columns))
        {
            // The counter goes up only after x has been worked out. With 6 columns, picture 7
            // lands in the second column of the second row. Heights are negative, as they run down
            // from the upper left corner.
            var (x, y) = (i % columns * wide, -(i++ / columns) * high);
            var image = Shape.New<Image>(name, "icon", sheet.Body).Place(Align.UpperLeft, x + 14, y);
            (image.Sprite, image.RectTransform.SizeDelta) = (make(), new(wide - 28, wide - 28));
            Pieces.Centre(image);
            var label = Shape.New<TextLabel>(name, "caption.center", sheet.Body).Place(Align.UpperLeft, x + 2, y - wide + 22);
            (label.Text, label.RectTransform.SizeDelta, label.FontSize, label.Alignment) = (name, new(wide - 4, 50), 20, Align.UpperCenter);
        }
    }

    /// <summary>
    /// Puts a space before a capital unless another capital precedes it, so "BuffArmour" becomes
    /// "Buff Armour" and runs of capitals stay together. An underscore before a capital would leave
    /// two spaces, which the last step joins.
    /// </summary>
    protected static string InWords(string name) => string.Concat(name.Select((c, i) => i > 0 && char.IsUpper(c) && !char.IsUpper(name[i - 1]) ? $" {c}" : c.ToString())).Replace('_', ' ').Replace("  ", " ");
}

internal sealed class IconPage : PicturePage
{
    public override string Name => "icons";
    public override int Order => 40;

    /// <summary>Whether a name belongs to the game. Some are only there for tests, or to keep numbers in place.</summary>
    private static bool IsShown(string name) => name != "None" && !name.StartsWith("Test", StringComparison.OrdinalIgnoreCase) && !name.StartsWith("UN", StringComparison.Ordinal) && name != "STRIPPED";

    /// <summary>
    /// The caption is put into words, but the art is looked up by the unchanged name: "Rare Buff
    /// Armour" is fetched as "RareBuffArmour".
    /// </summary>
    protected override IReadOnlyList<(string, Func<Sprite?>)> Pictures =>
    [
        .. from a in Enum.GetValues<ActiveAbilityType>() where IsShown(a.ToString()) select (InWords(a.ToString()), (Func<Sprite?>)(() => IconArt.Get("active", a.ToString()))),
        .. from t in Enum.GetValues<UnitTrait>() where IsShown(t.ToString()) select (InWords(t.ToString()), (Func<Sprite?>)(() => IconArt.Get("passive", t.ToString()))),
        .. from rarity in (string[])["Common", "Uncommon", "Rare", "Epic", "Legendary"] from item in (string[])["Shield", "Sword", "Crit", "BuffArmour", "DebuffHealth", "Gem"] select ($"{rarity} {InWords(item)}",
            (Func<Sprite?>)(() => IconArt.Get("item", $"{rarity}{item}"))),
    ];
}

/// <summary>Shows the equipment and the upgrades of heroes, and some of the refined ones at the end.</summary>
internal sealed class GearPage : PicturePage
{
    public override string Name => "gear";
    public override int Order => 42;
    /// <summary>
    /// The rarity is read from a letter in the id, and its place in "CUREL" picks the word. Items
    /// have it at the end. Upgrades have it before three digits, once any C at the end is trimmed:
    /// "upgDmgU005C" becomes "upgDmgU005", whose fourth character from the end is U, so it is
    /// uncommon. Any other letter counts as common.
    /// </summary>
    protected override IReadOnlyList<(string, Func<Sprite?>)> Pictures =>
    [
        .. from id in (string[])[.. ThingArt.GearIds, "upgHpC001C", "upgArmC003C", "upgDmgU005C", "upgArmR009C", "upgDmgE013C", "upgHpL015C"]
           let isItem = id.StartsWith("item", StringComparison.Ordinal)
           let rarity = "common uncommon rare epic legendary".Split(' ')["CUREL".IndexOf(isItem ? id[^1] : id.TrimEnd('C')[^4], StringComparison.Ordinal) is var i and >= 0 ? i : 0]
           select (HudTexts.Get($"{(isItem ? "Items" : "Upgrades")}/{id}_name"), (Func<Sprite?>)(() => ThingArt.Get(RewardKinds.ThingOf(id), rarity))),
    ];
}

/// <summary>Shows money, tokens and other resources.</summary>
internal sealed class ResourcePage : PicturePage
{
    public override string Name => "resources";
    public override int Order => 43;
    /// <summary>
    /// Each entry is a reward of amount 1 that goes through RewardKinds, so the page shows the
    /// title and picture which that class gives. Titles are worked out with the list, pictures only
    /// when shown.
    /// </summary>
    protected override IReadOnlyList<(string, Func<Sprite?>)> Pictures =>
    [
        .. from reward in (IEnumerable<Reward>)
               [
                   .. Enum.GetValues<ResourceType>().Where(type => type != ResourceType.unknown).Select(type => Reward.ForResource(type, 1)),
                   .. from rarity in Enum.GetNames<ItemRarity>() select Reward.ForResource(ResourceCategory.ItemAscensionResource, rarity, 1),
                   Reward.ForResource(ResourceCategory.machinesOfWarToken, "Chaos", 1),
                   .. from category in (ResourceCategory[])[ResourceCategory.Shards, ResourceCategory.Laurel, ResourceCategory.HeroEpicCoins, ResourceCategory.HeroLegendaryCoins]
                      select Reward.ForResource(category, "sarmaAlmoric", 1),
                   Reward.ForResource(ResourceCategory.FactionCoins, "Sarmanites", 1), Reward.ForResource(ResourceCategory.AffinityCoins, UnitAffinity.Black.ToConfigString(), 1),
                   .. "campaign pvp leg lhe survival treasureBeach waves mow".Split(' ').Select(mode => Reward.ForStamina(mode, 1)),
               ]
           let title = RewardKinds.Of(reward).Title(reward, null) select (title.Text, (Func<Sprite?>)(() => RewardKinds.Of(reward).Look(reward, null).Picture)),
    ];
}

/// <summary>Shows the pictures of tiles that players see when they tap one.</summary>
internal sealed class GroundPage : PicturePage
{
    public override string Name => "ground";
    public override int Order => 21;
    protected override int Columns => 4;
    /// <summary>
    /// Pairs each of the 3 themes with all 15 tiles, which makes 45 pictures, with those of a theme
    /// next to each other.
    /// </summary>
    protected override IReadOnlyList<(string, Func<Sprite?>)> Pictures =>
    [
        .. from theme in (string[])["desert", "arctic", "mars"]
           from tile in (string[])["Grass", "Hill", "Shrub", "DryBush", "Rock", "Swamp", "Trench", "Chasm", "Water", "Bridge", "BrokenIce", "FirstAid", "LightCover", "Teleport", "BrokenIceBlocker"]
           select ($"{theme} {InWords(tile)}", (Func<Sprite?>)(() => GroundArt.Get(theme, tile))),
    ];
}

/// <summary>Shows portraits of all silhouettes and factions.</summary>
internal sealed class PortraitPage : PicturePage
{
    public override string Name => "portraits";
    public override int Order => 13;
    protected override int Columns => 4;
    /// <summary>
    /// Each faction gets three different plans, 4 apart: faction 2 gets 10, 2 and 6. The step of 5
    /// shifts them for the next faction, so four factions in a row cover all twelve.
    /// </summary>
    protected override IReadOnlyList<(string, Func<Sprite?>)> Pictures =>
        [.. Faction.All.SelectMany((f, i) =>
            Enumerable.Range(0, 3).Select(k => (Plan)((i * 5 + k * 4) % 12))
                .Select((p, k) => ($"{InWords(f.Id)} {p}", (Func<Sprite?>)(() => PortraitArt.Get(new UnitLook($"portrait {f.Id} {p}", f, p, (Weapon)((i + k) % 5), Element.Steel, i * 7 + k), 256)))))];
}

/// <summary>Shows the signs that the theme names.</summary>
internal sealed class SignPage : PicturePage
{
    public override string Name => "signs";
    public override int Order => 41;
    protected override int Columns => 8;
    /// <summary>
    /// The names stay as they are, because each is also the key by which the theme finds the icon.
    /// </summary>
    protected override IReadOnlyList<(string, Func<Sprite?>)> Pictures => [.. Theme.Icons.Select(i => (i, (Func<Sprite?>)(() => Theme.Icon(i))))];
}
