/*
 * Turns nested text-keyed weights into a configuration keyed by enums, one level at a time:
 * collection, then utility, then the named weights. It merges nothing and fills no gaps, since
 * UtilitiesDatabase does that when it is constructed.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Reads the weights of the computer player from the game configuration, by collection, utility and name.</summary>
public static class UtilitiesConfigurationParser
{
    /// <summary>Unknown names are skipped with a warning.</summary>
    public static UtilitiesConfiguration ParseAIUtilitiesConfiguration(
        IEnumerable<KeyValuePair<string, Dictionary<string, Dictionary<string, int>>>> aiUtilities, IKalnLogger logger)
    {
        UtilitiesConfiguration configuration = [];
        foreach (var (collectionName, utilities) in aiUtilities)
        {
            // Enum.TryParse is case-sensitive here, so a name with different capitals counts as
            // unknown. Skipping at this level drops the whole collection with all its utilities.
            if (!Enum.TryParse(collectionName, out UtilityConfigCollectionType collectionType))
            {
                logger.Log($"ParseAIUtilitiesConfiguration cannot parse UtilityConfigCollectionType {collectionName}", LogLevel.Warning);
                continue;
            }
            UtilitiesConfigCollection collection = [];
            foreach (var (utilityName, weights) in utilities)
            {
                // Skips just this utility, and the rest of the collection is still read.
                if (!Enum.TryParse(utilityName, out UtilityType utilityType))
                {
                    logger.Log($"ParseAIUtilitiesConfiguration cannot parse UtilityType {utilityName} in collection {collectionType}", LogLevel.Warning);
                    continue;
                }
                UtilityConfig utility = [];
                foreach (var (name, weight) in weights) utility.Add(name, weight);
                collection.Add(utilityType, utility);
            }
            configuration.Add(collectionType, collection);
        }
        return configuration;
    }
}
