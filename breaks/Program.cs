/*
 * Works as a worker if told to, else searches; a BreaksException gives exit code 1.
 */
using Kaln.Breaks;

if (args is ["work", var program, var change])
{
    Worker.Run(program, int.Parse(change));
    return 0;
}
try
{
    new Search(Wishes.Read(args)).Run();
    return 0;
}
catch (BreaksException e)
{
    Console.Error.WriteLine($"check: {e.Message}");
    return 1;
}
