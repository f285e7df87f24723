using KalnMeta;

namespace KalnClient;

public sealed partial class ShowWhereToFindPopupCommand
{
    /// <summary>Tells for which purpose the player needs the missing resource.</summary>
    /// <param name="IsPrimaryAbility">Whether the primary ability needs the resource; null when no ability does.</param>
    /// <param name="FromResourceCrafting">Whether the resource is an ingredient of another one that the player wants to craft.</param>
    public sealed record WhereToFindOrigin(IUnitModel? Unit = null, bool? IsPrimaryAbility = null, bool FromResourceCrafting = false)
    {
        public static WhereToFindOrigin Empty() => new();
        public static WhereToFindOrigin ForUnit(IUnitModel? unit) => new(unit);
        public static WhereToFindOrigin ForAbility(IUnitModel unit, bool isPrimaryAbility) => new(unit, isPrimaryAbility);
        public static WhereToFindOrigin ForResourceCrafting() => new(FromResourceCrafting: true);
    }
}
