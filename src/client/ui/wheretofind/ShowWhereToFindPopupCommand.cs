using KalnMeta;

namespace KalnClient;

public sealed partial class ShowWhereToFindPopupCommand
{
    /// <summary>What the player was about when something was missing.</summary>
    /// <param name="IsPrimaryAbility">None when it is not for an ability.</param>
    /// <param name="FromResourceCrafting">It is a part of something that the player wants to craft.</param>
    public sealed record WhereToFindOrigin(IUnitModel? Unit = null, bool? IsPrimaryAbility = null, bool FromResourceCrafting = false)
    {
        public static WhereToFindOrigin Empty() => new();
        public static WhereToFindOrigin ForUnit(IUnitModel? unit) => new(unit);
        public static WhereToFindOrigin ForAbility(IUnitModel unit, bool isPrimaryAbility) => new(unit, isPrimaryAbility);
        public static WhereToFindOrigin ForResourceCrafting() => new(FromResourceCrafting: true);
    }
}
