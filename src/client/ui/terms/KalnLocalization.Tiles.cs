/*
 * Puts the defense bonus into the shrub description by calling Replace.
 */
namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Tiles
    {
        public static string? ShrubDescription(int defenseBonus) => Replace(ScriptLocalization.Tiles.ShrubDescription, defenseBonus);
    }
}
