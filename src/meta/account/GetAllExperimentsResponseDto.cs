/*
 * Declares an empty class without any data of its own.
 */
namespace KalnMeta;

public class GetAllExperimentsResponseDto;
